/** Merges all writes requested during a running one into a single following write. */
export class JoinedWrites {
  #running: Promise<void> = Promise.resolve();
  #next: Promise<void> | null = null;

  constructor(private readonly write: () => Promise<void>) {}

  /** Resolves when a write that began after this call is done. */
  request(): Promise<void> {
    // A failure of the running write is reported to its own callers.
    this.#next ??= this.#running
      .catch(() => {})
      .then(() => {
        this.#running = this.#next!;
        this.#next = null;
        return this.write();
      });
    return this.#next;
  }

  /** Resolves when all requested writes have finished or failed. */
  async idle() {
    await (this.#next ?? this.#running).catch(() => {});
  }
}
