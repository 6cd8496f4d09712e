/**
 * Lets work run side by side as long as its memory fits together. What fits may overtake what has to wait.
 */
export class MemoryBudget {
  #free: number;
  readonly #waiting: { bytes: number; start(): void }[] = [];

  constructor(private readonly bytes: number) {
    this.#free = bytes;
  }

  /** Work that needs more than the whole budget runs alone. */
  async run<Result>(wantedBytes: number, work: () => Promise<Result>) {
    const bytes = Math.min(wantedBytes, this.bytes);
    if (bytes <= this.#free) this.#free -= bytes;
    else await new Promise<void>((start) => this.#waiting.push({ bytes, start }));
    try {
      return await work();
    } finally {
      this.#free += bytes;
      this.#startWaiting();
    }
  }

  #startWaiting() {
    for (const next of [...this.#waiting]) {
      if (next.bytes > this.#free) continue;
      this.#free -= next.bytes;
      this.#waiting.splice(this.#waiting.indexOf(next), 1);
      next.start();
    }
  }
}
