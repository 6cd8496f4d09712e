import { LargeMap } from '#text/large_map.ts';

const NONE: readonly never[] = [];

/** Where the items of a key stand in a list. Most keys have one item, and arrays for all would double the memory. */
export class Positions {
  readonly #held = new LargeMap<number | number[]>();

  add(key: string, position: number) {
    const held = this.#held.get(key);
    if (Array.isArray(held)) held.push(position);
    else this.#held.set(key, held === undefined ? position : [held, position]);
  }

  get(key: string): readonly number[] {
    const held = this.#held.get(key) ?? NONE;
    return typeof held === 'number' ? [held] : held;
  }

  has(key: string) {
    return this.#held.has(key);
  }

  /** The positions of each key that has several. */
  *shared(): Generator<readonly number[]> {
    for (const part of this.#held.parts)
      for (const held of part.values()) if (typeof held !== 'number') yield held;
  }
}
