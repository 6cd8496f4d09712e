type Fields = Record<string, unknown>;

/**
 * What equals `fresh`, made of as much of `held` as has stayed the same: `held` itself when all has. Most of a list is
 * the same after a refresh, so it is not in memory twice, and its rows need not be drawn again. Both are JSON, and
 * `fresh` is used up.
 */
export function withUnchangedOf<Value>(held: unknown, fresh: Value): Value {
  // Equal texts can be two copies.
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
