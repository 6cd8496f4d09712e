import { MemoryStore, type Store } from '../../store.ts';

export interface ClosingStore extends Store {
  close(): Promise<void>;
}

/** Keeps what can be fetched again, so it never fails: what cannot be written stays in memory. */
export class GuideStore {
  #file: ClosingStore | undefined;
  readonly #memory = new MemoryStore();

  private constructor(file: ClosingStore | undefined) {
    this.#file = file;
  }

  /** The disk may be full, or another host may have the file open. */
  static async open(openFile?: () => Promise<ClosingStore>) {
    return new GuideStore(await openFile?.().catch(() => undefined));
  }

  get<Value>(name: string) {
    return (this.#memory.get(name) ?? this.#file?.get(name)) as Value | undefined;
  }

  names() {
    return [...new Set([...this.#memory.keys(), ...(this.#file?.keys() ?? [])])];
  }

  async put(name: string, value: object) {
    const isWritten = await this.#file?.put(name, value).then(
      () => true,
      () => false,
    );
    await (isWritten ? this.#memory.remove(name) : this.#memory.put(name, value));
  }

  async remove(names: readonly string[]) {
    const stores = [this.#memory, this.#file].filter((store) => store !== undefined);
    // What a full disk keeps is removed at a later start.
    await Promise.allSettled(stores.flatMap((store) => names.map((name) => store.remove(name))));
  }

  async close() {
    const file = this.#file;
    this.#file = undefined;
    await file?.close();
  }
}
