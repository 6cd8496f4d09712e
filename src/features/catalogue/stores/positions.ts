/**
 * Where the items of a key stand in a list. Most keys have one, and arrays for all would
 * double the memory of an index.
 */
export type Positions<Key> = Map<Key, number | number[]>;

export function addPosition<Key>(positions: Positions<Key>, key: Key, position: number) {
  const held = positions.get(key);
  if (Array.isArray(held)) held.push(position);
  else positions.set(key, held === undefined ? position : [held, position]);
}

export function positionsOf<Key>(positions: Positions<Key>, key: Key): readonly number[] {
  const held = positions.get(key) ?? [];
  return typeof held === 'number' ? [held] : held;
}
