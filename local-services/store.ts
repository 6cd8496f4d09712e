/**
 * The services' storage. The host provides it, so that they need not know about encryption. Changes are
 * written in the order in which they are made.
 */
export interface Store {
  /** Undefined when there is none. */
  get(key: string): unknown;
  /** Resolves when it would survive the end of the process. */
  put(key: string, value: unknown): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): Iterable<string>;
}

/** Keeps everything until the process ends. For tests. */
export class MemoryStore implements Store {
  readonly #values = new Map<string, string>();

  get(key: string): unknown {
    const text = this.#values.get(key);
    return text === undefined ? undefined : JSON.parse(text);
  }

  async put(key: string, value: unknown) {
    this.#values.set(key, JSON.stringify(value));
  }

  async remove(key: string) {
    this.#values.delete(key);
  }

  keys() {
    return this.#values.keys();
  }
}
