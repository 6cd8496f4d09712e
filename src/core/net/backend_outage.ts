import { AskAgain } from '../ask_again.ts';

/** Until then the pauses are short anyway. */
const SHORTEST_MS = 10_000;

/**
 * Notices the end of an outage: a call that had failed for a while is answered again. Everything that has failed meanwhile
 * is then asked for again. Answers to other calls say nothing, or calls that always fail would be repeated without a pause.
 */
export class BackendOutage {
  /** When each call began to fail. */
  readonly #failingSince = new Map<string, number>();

  /** `status` is null when no answer came. */
  observe(path: string, status: number | null) {
    const call = path.split('?')[0]!;
    const since = this.#failingSince.get(call);
    if (status === null || status >= 500) {
      if (since === undefined) this.#failingSince.set(call, performance.now());
      return;
    }
    if (since === undefined) return;
    if (performance.now() - since >= SHORTEST_MS) {
      this.#failingSince.clear();
      AskAgain.endAllPauses();
    } else this.#failingSince.delete(call);
  }
}
