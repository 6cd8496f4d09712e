/**
 * One part of a large JSON value. The parts reach the page separately, so that none
 * of them blocks it for long.
 */
export interface JsonPart {
  path: readonly string[];
  value: unknown;
}

/** An episode lies that deep: in its list, in its season, in the episodes of a series. */
const DEPTH = 3;

export function* partsOf(value: unknown, path: readonly string[] = []): Generator<JsonPart> {
  if (typeof value !== 'object' || value === null || path.length === DEPTH) return yield { path, value };
  yield { path, value: Array.isArray(value) ? [] : {} };
  for (const [key, child] of Object.entries(value)) yield* partsOf(child, [...path, key]);
}

export function joinParts(parts: readonly JsonPart[]) {
  const root = new Map<string, unknown>();
  for (const { path, value } of parts) {
    let parent: unknown = root.get('');
    if (path.length === 0) root.set('', value);
    for (const key of path.slice(0, -1)) parent = (parent as Record<string, unknown>)[key];
    // A plain assignment would treat the key "__proto__" specially.
    if (path.length > 0)
      Object.defineProperty(parent, path.at(-1)!, {
        value,
        writable: true,
        enumerable: true,
        configurable: true,
      });
  }
  return root.get('');
}
