/** Joins the writes that are asked for while one is running into a single next one. */
export class JoinedWrites {
  #running: Promise<void> = Promise.resolve();
  #next: Promise<void> | null = null;

  constructor(private readonly write: () => Promise<void>) {}

  /** Resolves when a write that began after this call is done. */
  request(): Promise<void> {
    // Whoever asked for the running one hears of its failure.
    this.#next ??= this.#running
      .catch(() => {})
      .then(() => {
        this.#running = this.#next!;
        this.#next = null;
        return this.write();
      });
    return this.#next;
  }

  /** Resolves when all that was asked for is done or has failed. */
  async idle() {
    await (this.#next ?? this.#running).catch(() => {});
  }
}
