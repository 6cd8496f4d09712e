/** What has played is waited for so long before the channel's other streams get their turn. */
const AWAITED_MS = 20_000;
/** What plays for less has not come back. */
const STEADY_MS = 10_000;

/** The time in which a stream that has played fails or ends, however often. */
export class Outage {
  #isGone = false;
  #beganAtMs: number | null = null;
  #playsSinceMs: number | null = null;

  /** For how long the stream is still waited for; 0 while it plays. */
  get awaitedMs() {
    if (!this.#isGone || this.#beganAtMs === null) return 0;
    return Math.max(0, this.#beganAtMs + AWAITED_MS - performance.now());
  }
  get hasPlayed() {
    return this.#playsSinceMs !== null;
  }
  /** Whether the stream has played, and failed or ended since. */
  get isGone() {
    return this.#isGone;
  }

  notePicture() {
    if (this.#playsSinceMs === null || this.#isGone) this.#playsSinceMs = performance.now();
    this.#isGone = false;
  }

  noteLoss() {
    if (this.#playsSinceMs === null || this.#isGone) return;
    const now = performance.now();
    if (this.#beganAtMs === null || now - this.#playsSinceMs >= STEADY_MS) this.#beganAtMs = now;
    this.#isGone = true;
  }
}
