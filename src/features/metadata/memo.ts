import { isYoungerThan } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';

interface Entry<Value> {
  readonly result: Promise<Value>;
  /** Null while the lookup runs, and for what stays valid for good. */
  kept: { readonly since: number; readonly ms: number } | null;
}

/**
 * Shares one running or finished lookup per key. A lookup that fails is forgotten, so
 * the next call tries again.
 */
export class Memo<Value> {
  readonly #entries = new Map<string | number, Entry<Value>>();

  constructor(private readonly mostEntries = Number.POSITIVE_INFINITY) {}

  /** `keepMs` says how long a result stays valid; by default it does for good. */
  get(key: string | number, lookUp: () => Promise<Value>, keepMs?: (value: Value) => number) {
    const known = this.#entries.get(key);
    if (known && (!known.kept || isYoungerThan(known.kept.ms, known.kept.since))) return known.result;
    const entry: Entry<Value> = { result: lookUp(), kept: null };
    entry.result.then(
      (value) => {
        if (keepMs) entry.kept = { since: Date.now(), ms: keepMs(value) };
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
