import { Failure } from '#platform/contract.ts';

const AT_A_TIME = 10;
/** More than fit on any screen, so older requests belong to pictures that were scrolled past. */
const MOST_WAITING = 100;

/** Limits concurrent downloads. The newest request goes first, because its picture is the one in view. */
export class DownloadSlots {
  #free = AT_A_TIME;
  readonly #waiting: { start(): void; drop(): void }[] = [];

  /** Rejects with 'aborted' when many newer requests have been queued. */
  async run<Result>(work: () => Promise<Result>) {
    if (this.#free > 0) this.#free--;
    else
      await new Promise<void>((resolve, reject) => {
        this.#waiting.push({ start: resolve, drop: () => reject(new Failure('aborted')) });
        if (this.#waiting.length > MOST_WAITING) this.#waiting.shift()?.drop();
      });
    try {
      return await work();
    } finally {
      const next = this.#waiting.pop();
      if (next) next.start();
      else this.#free++;
    }
  }
}
