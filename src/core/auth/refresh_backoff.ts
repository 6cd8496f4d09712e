import { leftOf } from '../days.ts';

const FIRST_MS = 30_000;
const LONGEST_MS = 300_000;

/** Pauses token refreshes after an outage of the accounts service, for longer each time. */
export class RefreshBackoff {
  #nextMs = FIRST_MS;
  #pause = { since: 0, ms: 0 };

  get leftMs() {
    return leftOf(this.#pause.ms, this.#pause.since);
  }

  recordOutage() {
    this.#pause = { since: Date.now(), ms: this.#nextMs };
    this.#nextMs = Math.min(this.#nextMs * 2, LONGEST_MS);
  }

  /** Ends a long pause early, because something says that the outage may be over. */
  shorten() {
    this.#pause.ms = Math.min(this.#pause.ms, FIRST_MS);
  }

  recordGood() {
    this.#nextMs = FIRST_MS;
    this.#pause.ms = 0;
  }
}
