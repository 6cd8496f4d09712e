/** With 64 parts, the garbage collector moves them while they are small, and blocks for 30 ms itself. */
const PARTS = 32;

/**
 * A map for hundreds of thousands of texts. A plain one copies all of its entries when it grows, and blocks the
 * page or the server for 20 to 70 ms then.
 */
export class LargeMap<Value> {
  readonly parts: readonly Map<string, Value>[] = Array.from({ length: PARTS }, () => new Map());

  get(key: string) {
    return this.#partOf(key).get(key);
  }

  has(key: string) {
    return this.#partOf(key).has(key);
  }

  set(key: string, value: Value) {
    this.#partOf(key).set(key, value);
  }

  /** Names differ most at their end. */
  #partOf(key: string) {
    const { length } = key;
    const mixed =
      key.charCodeAt(length - 1) + 5 * key.charCodeAt(length - 2) + 25 * key.charCodeAt(length >> 1);
    // Short texts have no such letters, which leaves 0.
    return this.parts[mixed & (PARTS - 1)]!;
  }
}
