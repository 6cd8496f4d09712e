import { Refused } from './backend/refused.ts';
import type { Store } from './store.ts';

const LONGEST_KEY = 400;

/**
 * Wraps the store so that a value can be read back while it is still being written. Nothing awaits between a
 * `get` and its `put`, so two calls never overwrite each other's change.
 */
export class Records {
  readonly #store: Store;
  /** Null stands for a removal under way. */
  readonly #unwritten = new Map<string, { value: unknown }>();

  readonly #writing = new Set<Promise<void>>();
  #isClosed = false;

  constructor(store: Store) {
    this.#store = store;
  }

  get<Value>(key: string): Value | undefined {
    // A call may still be under way whose client has gone.
    if (this.#isClosed) throw new Refused(503, 'The services have closed');
    // Callers send parts of keys, and stores fail on overlong ones.
    if (key.length > LONGEST_KEY) return undefined;
    const waiting = this.#unwritten.get(key);
    return (waiting ? (structuredClone(waiting.value) ?? undefined) : this.#store.get(key)) as
      | Value
      | undefined;
  }

  /** Resolves when it would survive the end of the process. */
  put(key: string, value: object | string | number) {
    return this.#write(key, structuredClone(value), () => this.#store.put(key, value));
  }

  /**
   * Stores the value unless the key has one already, and returns the stored one. After the first start this
   * writes nothing, so that the services also start on a full disk.
   */
  async putOnce<Value extends string | number>(key: string, value: Value) {
    const known = this.get<Value>(key);
    if (known === undefined) await this.put(key, value);
    return known ?? value;
  }

  remove(key: string) {
    return this.#write(key, null, () => this.#store.remove(key));
  }

  keysFrom(prefix: string) {
    const stored = [...this.#store.keys()].filter((key) => !this.#unwritten.has(key));
    const written = [...this.#unwritten].filter(([, { value }]) => value !== null).map(([key]) => key);
    return [...stored, ...written].filter((key) => key.startsWith(prefix));
  }

  /** Waits for pending writes. Later changes are dropped, because no client is left to confirm them to. */
  async close() {
    this.#isClosed = true;
    await Promise.allSettled(this.#writing);
  }

  async #write(key: string, value: unknown, store: () => Promise<void>) {
    if (this.#isClosed) return;
    const entry = { value };
    this.#unwritten.set(key, entry);
    const written = store();
    this.#writing.add(written);
    try {
      await written;
    } finally {
      this.#writing.delete(written);
      if (this.#unwritten.get(key) === entry) this.#unwritten.delete(key);
    }
  }
}
