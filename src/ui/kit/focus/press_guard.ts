const QUIET_MS = 350;

/** Drops the second press of an accidental double press, even if it lands on another card. */
export class PressGuard {
  #lastMs = Number.NEGATIVE_INFINITY;

  /** Only accepted presses restart the interval. */
  accept() {
    const now = performance.now();
    if (now - this.#lastMs < QUIET_MS) return false;
    this.#lastMs = now;
    return true;
  }
}
