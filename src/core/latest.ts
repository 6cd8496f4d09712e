/** A request that a newer one may supersede. `signal` aborts when that happens. */
export interface PendingRequest {
  /** False once a newer request has started or this one was cancelled. */
  readonly isCurrent: boolean;
  readonly signal: AbortSignal;
}

/**
 * Detects late responses: call `next()` before a request, and drop the response when `isCurrent` has
 * become false. Call `cancel()` when the playlist or profile changes or the screen closes. For loaded and
 * cached data, prefer `Resource`.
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
