const QUIET_MS = 350;

/** Drops the second press of a viewer who pressed twice by mistake, whatever card it meets. */
export class PressGuard {
  #lastMs = Number.NEGATIVE_INFINITY;

  /** Only accepted presses start the time again. */
  accept() {
    const now = performance.now();
    if (now - this.#lastMs < QUIET_MS) return false;
    this.#lastMs = now;
    return true;
  }
}
