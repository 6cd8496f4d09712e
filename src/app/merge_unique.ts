/**
 * Merges the entries that several files contribute. A name used twice throws,
 * because one would hide the other.
 */
export function mergeUnique<Value>(
  what: string,
  entriesByFile: Record<string, Readonly<Record<string, Value>> | undefined>,
) {
  const merged: Record<string, Value> = {};
  const owners = new Map<string, string>();
  for (const [file, entries = {}] of Object.entries(entriesByFile))
    for (const [name, value] of Object.entries(entries)) {
      if (owners.has(name)) throw new Error(`${owners.get(name)} and ${file} both define ${what} "${name}"`);
      owners.set(name, file);
      merged[name] = value;
    }
  return merged;
}
