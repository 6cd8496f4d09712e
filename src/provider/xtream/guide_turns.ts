const PAUSE_MS = 200;

interface Waiting {
  readonly isBackground: boolean;
  start(): void;
}

/**
 * Sends the guide's requests one after the other, with a pause: strict providers lock out whoever asks for
 * more. The latest comes first, because the viewer is looking at its channel, and background work comes last.
 */
export class GuideTurns {
  readonly #waiting: Waiting[] = [];
  #isBusy = false;

  /** `mustSkip` is asked when the turn has come. The result is null then. */
  async run<Result>(work: () => Promise<Result>, mustSkip: () => boolean, isBackground = false) {
    await new Promise<void>((start) => {
      this.#waiting.push({ isBackground, start });
      this.#startNext();
    });
    const isSkipped = mustSkip();
    try {
      return isSkipped ? null : await work();
    } finally {
      // Whoever asks for several channels has asked for the next one by the end of the pause.
      setTimeout(() => this.#endTurn(), isSkipped ? 0 : PAUSE_MS);
    }
  }

  #endTurn() {
    this.#isBusy = false;
    this.#startNext();
  }

  #startNext() {
    if (this.#isBusy || this.#waiting.length === 0) return;
    this.#isBusy = true;
    const latest = this.#waiting.findLastIndex(({ isBackground }) => !isBackground);
    this.#waiting.splice(Math.max(latest, 0), 1)[0]!.start();
  }
}
