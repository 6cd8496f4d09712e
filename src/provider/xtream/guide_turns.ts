import { pause } from '#core/wait_at_most.ts';

const PAUSE_MS = 200;

interface Waiting {
  readonly isBackground: boolean;
  start(): void;
}

/**
 * Sends the guide's requests one after the other, with a pause: strict providers lock out whoever asks for more. The latest
 * comes first, because the viewer is looking at its channel, and background work comes last.
 */
export class GuideTurns {
  readonly #waiting: Waiting[] = [];
  #isBusy = false;
  #nextAt = 0;

  /** `mustSkip` is asked when the turn has come. The result is null then. */
  async run<Result>(work: () => Promise<Result>, mustSkip: () => boolean, isBackground = false) {
    if (this.#isBusy) await new Promise<void>((start) => this.#waiting.push({ isBackground, start }));
    this.#isBusy = true;
    try {
      if (!mustSkip()) await pause(Math.max(this.#nextAt - Date.now(), 0));
      if (mustSkip()) return null;
      try {
        return await work();
      } finally {
        this.#nextAt = Date.now() + PAUSE_MS;
      }
    } finally {
      const next = this.#next();
      if (next) next.start();
      else this.#isBusy = false;
    }
  }

  #next() {
    const viewers = this.#waiting.findLastIndex(({ isBackground }) => !isBackground);
    return this.#waiting.splice(Math.max(viewers, 0), 1)[0];
  }
}
