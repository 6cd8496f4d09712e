const PAUSES_MS = [1, 5, 25].map((minutes) => minutes * 60_000);

/**
 * Says when to try again what was too much for this machine, because something else may have kept it busy. The pauses
 * grow with each failure, up to the last one.
 */
export class SecondChances {
  #failures = 0;
  #timer: NodeJS.Timeout | undefined;

  constructor(private readonly tryAgain: () => void) {}

  failed() {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(this.tryAgain, PAUSES_MS[this.#failures] ?? PAUSES_MS.at(-1));
    this.#failures++;
  }

  /** Forgets former failures and tries nothing. */
  reset() {
    clearTimeout(this.#timer);
    this.#failures = 0;
  }
}
