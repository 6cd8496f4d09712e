import { Failure } from '#platform/contract.ts';

const AT_A_TIME = 10;
/** More than any screen shows: beyond it they belong to what was scrolled past. */
const MOST_WAITING = 100;

/** Whose turn it is to load. The last one that came goes first: the viewer looks at it now. */
export class DownloadSlots {
  #free = AT_A_TIME;
  readonly #waiting: { start(): void; drop(): void }[] = [];

  /** Fails with 'aborted' when many others came since. */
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
