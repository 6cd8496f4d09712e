import { AskAgain } from '../ask_again.ts';

/**
 * Notices the backend's first answer after an outage. Everything that has failed meanwhile is then asked for again. One
 * call that fails alone is no outage, however often it is repeated.
 */
export class BackendOutage {
  readonly #failed = new Set<string>();

  /** `status` is null when no answer came. */
  observe(path: string, status: number | null) {
    if (status === null || status >= 500) {
      this.#failed.add(path.split('?')[0]!);
      return;
    }
    const isOver = this.#failed.size > 1;
    this.#failed.clear();
    if (isOver) AskAgain.endAllPauses();
  }
}
