/** One question; `signal` calls off what still runs for it. */
export interface PendingRequest {
  /** False as soon as something newer was asked, or nothing is wanted any more. */
  readonly isCurrent: boolean;
  readonly signal: AbortSignal;
}

/**
 * Tells the answer to the newest question from those that come late: ask for `next()` before the question,
 * and drop the answer when its `isCurrent` has become false. Call `cancel()` when what was asked for is gone:
 * another playlist, another profile, a closed screen.
 */
export class Latest {
  #running: AbortController | undefined;

  next(): PendingRequest {
    this.cancel();
    this.#running = new AbortController();
    const { signal } = this.#running;
    return {
      signal,
      get isCurrent() {
        return !signal.aborted;
      },
    };
  }

  cancel() {
    this.#running?.abort();
  }
}
