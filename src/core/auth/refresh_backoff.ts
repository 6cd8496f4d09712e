const FIRST_MS = 30_000;
const LONGEST_MS = 300_000;

/** Pauses token refreshes after an outage of the accounts service, for longer each time. */
export class RefreshBackoff {
  #pauseMs = 0;
  #failedAt = 0;
  #nextAt = 0;

  get leftMs() {
    return Math.max(0, this.#nextAt - Date.now());
  }

  recordOutage() {
    this.#pauseMs = Math.min(this.#pauseMs * 2 || FIRST_MS, LONGEST_MS);
    this.#failedAt = Date.now();
    this.#nextAt = this.#failedAt + this.#pauseMs;
  }

  /** Ends a long pause early, because something says that the outage may be over. */
  shorten() {
    this.#nextAt = Math.min(this.#nextAt, this.#failedAt + FIRST_MS);
  }

  recordGood() {
    this.#pauseMs = 0;
    this.#nextAt = 0;
  }
}
