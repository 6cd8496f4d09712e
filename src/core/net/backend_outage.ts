import { AskAgain } from '../ask_again.ts';

/** Until then the pauses are short anyway. */
const SHORTEST_MS = 10_000;

/**
 * Notices the backend's first answer after an outage. Everything that has failed meanwhile is then asked for again. It is
 * no outage while other calls are answered, or when one call fails alone, however often it is repeated. Otherwise two
 * calls that always fail would be repeated without a pause.
 */
export class BackendOutage {
  /** Since the last answer. */
  readonly #failed = new Set<string>();
  #beganAt = 0;

  /** `status` is null when no answer came. */
  observe(path: string, status: number | null) {
    if (status === null || status >= 500) {
      if (this.#failed.size === 0) this.#beganAt = performance.now();
      this.#failed.add(path.split('?')[0]!);
      return;
    }
    const isOver = this.#failed.size > 1 && performance.now() - this.#beganAt >= SHORTEST_MS;
    this.#failed.clear();
    if (isOver) AskAgain.endAllPauses();
  }
}
