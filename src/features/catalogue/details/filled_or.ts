/** Returns `fresh` with its empty fields (null, an empty string, list or map) filled in from `local`. */
export function filledOr<Detail extends object>(fresh: Detail, local: Detail): Detail {
  const merged = { ...fresh };
  for (const name of Object.keys(local) as (keyof Detail)[])
    if (isNothing(fresh[name])) merged[name] = local[name];
  return merged;
}

const isNothing = (value: unknown) =>
  value === null ||
  value === undefined ||
  value === '' ||
  (Array.isArray(value) && value.length === 0) ||
  (value instanceof Map && value.size === 0);
