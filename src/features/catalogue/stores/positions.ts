const NONE: readonly never[] = [];
const MAPS = 32;

/**
 * Where the items of a key stand in a list. It consists of many maps, because one of 150,000 keys blocks the
 * page for 20 ms each time that it has to grow. Most keys have one item, and arrays for all would double the
 * memory.
 */
export class Positions {
  readonly #maps = Array.from({ length: MAPS }, () => new Map<string, number | number[]>());

  add(key: string, position: number) {
    const map = this.#mapOf(key);
    const held = map.get(key);
    if (Array.isArray(held)) held.push(position);
    else map.set(key, held === undefined ? position : [held, position]);
  }

  get(key: string): readonly number[] {
    const held = this.#mapOf(key).get(key) ?? NONE;
    return typeof held === 'number' ? [held] : held;
  }

  has(key: string) {
    return this.#mapOf(key).has(key);
  }

  /** The positions of each key that has several. */
  *shared(): Generator<readonly number[]> {
    for (const map of this.#maps) for (const held of map.values()) if (typeof held !== 'number') yield held;
  }

  /** Names differ most at their end. */
  #mapOf(key: string) {
    const last = key.length - 1;
    return this.#maps[(7 * key.charCodeAt(last) + key.charCodeAt(last - 1) + last) & (MAPS - 1)]!;
  }
}
