const FIRST_MS = 30_000;
const LONGEST_MS = 300_000;

/** After an outage of the accounts nobody asks them for a new token for a while, longer each time. */
export class RefreshBackoff {
  #pauseMs = 0;
  #nextAt = 0;

  get leftMs() {
    return Math.max(0, this.#nextAt - Date.now());
  }

  recordOutage() {
    this.#pauseMs = Math.min(this.#pauseMs * 2 || FIRST_MS, LONGEST_MS);
    this.#nextAt = Date.now() + this.#pauseMs;
  }

  recordGood() {
    this.#pauseMs = 0;
    this.#nextAt = 0;
  }
}
