type Fields = Record<string, unknown>;

/**
 * Returns a value equal to `fresh` that reuses every unchanged part of `held`, or `held` itself when
 * nothing changed. Most of a list survives a refresh, so this saves memory and renders. Both must be JSON
 * values, and `fresh` is modified.
 */
export function withUnchangedOf<Value>(held: unknown, fresh: Value): Value {
  // Equal strings can be separate copies in memory, so the held one is returned.
  if (held === fresh) return held as Value;
  if (!isComposed(held) || !isComposed(fresh) || Array.isArray(held) !== Array.isArray(fresh)) return fresh;
  const keys = Object.keys(fresh);
  let isSame = keys.length === Object.keys(held).length;
  for (const key of keys) {
    const value = withUnchangedOf(held[key], fresh[key]);
    (fresh as Fields)[key] = value;
    isSame &&= value === held[key];
  }
  return (isSame ? held : fresh) as Value;
}

const isComposed = (value: unknown): value is Fields => typeof value === 'object' && value !== null;
