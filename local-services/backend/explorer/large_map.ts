const PARTS = 64;

/**
 * A map for hundreds of thousands of texts. A plain one copies all of its entries when it grows, and answers
 * nobody for 70 ms then.
 */
export class LargeMap<Value> {
  readonly #parts = Array.from({ length: PARTS }, () => new Map<string, Value>());

  get(key: string) {
    return this.#partOf(key).get(key);
  }

  has(key: string) {
    return this.#partOf(key).has(key);
  }

  set(key: string, value: Value) {
    this.#partOf(key).set(key, value);
  }

  #partOf(key: string) {
    const { length } = key;
    const mixed =
      key.charCodeAt(length - 1) + 5 * key.charCodeAt(length - 2) + 25 * key.charCodeAt(length >> 1);
    // Short texts have no such letters, which leaves 0.
    return this.#parts[mixed & (PARTS - 1)]!;
  }
}
