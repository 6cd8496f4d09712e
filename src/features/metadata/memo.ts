import { dropOldest } from '#core/drop_oldest.ts';

/**
 * Shares one running or finished lookup per key. A lookup that fails is forgotten, so
 * the next call tries again.
 */
export class Memo<Value> {
  readonly #entries = new Map<string | number, { result: Promise<Value>; expiresAt: number }>();

  constructor(private readonly mostEntries = Number.POSITIVE_INFINITY) {}

  /** `keepMs` says how long a result stays valid; by default it does for good. */
  get(key: string | number, lookUp: () => Promise<Value>, keepMs?: (value: Value) => number) {
    const known = this.#entries.get(key);
    if (known && Date.now() < known.expiresAt) return known.result;
    const entry = { result: lookUp(), expiresAt: Number.POSITIVE_INFINITY };
    entry.result.then(
      (value) => {
        if (keepMs) entry.expiresAt = Date.now() + keepMs(value);
      },
      () => this.#entries.get(key) === entry && this.#entries.delete(key),
    );
    this.#entries.set(key, entry);
    dropOldest(this.#entries, this.mostEntries);
    return entry.result;
  }

  /** Running lookups still reach their callers, but are not remembered. */
  clear() {
    this.#entries.clear();
  }
}
