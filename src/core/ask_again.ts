import { HOUR_MS, leftOf, MINUTE_MS } from './days.ts';
import { isFinalRefusal } from './net/response_envelope.ts';

export interface AskAgainOptions {
  /** Repeats the load. It reports how that went to `failed` or `reset`. */
  ask: () => unknown;
  firstMs?: number;
  longestMs?: number;
}

const FIRST_MS = 3000;
const LONGEST_MS = 5 * MINUTE_MS;
const AFTER_REFUSAL_MS = HOUR_MS / 2;

/** Only what somebody watches: a screen that closes during a pause would otherwise be kept here for ever. */
const watched = new Set<AskAgain>();
let outageCount = 0;

/**
 * Repeats a failed load after pauses that double. Its timer runs only while a page in front watches it
 * (`useAskAgain`). A pause that ends while nobody watches is made up for on return. What the viewer asks for by
 * themselves never waits. Not meant for what is still to be sent.
 */
export class AskAgain {
  #failures = 0;
  #watchers = 0;
  #pause: { readonly since: number; readonly ms: number; readonly outageCount: number } | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: AskAgainOptions) {}

  /** True between a failure and the next attempt. Loads that begin by themselves then send nothing. */
  get isPausing() {
    return this.#leftMs() > 0;
  }

  /**
   * Call this after each failed attempt. A final refusal, such as the 404 of a host that lacks the call, waits longest.
   * Requests that fail during a pause belong to the attempt that began it.
   */
  failed(error?: unknown) {
    if (this.isPausing) return;
    const { firstMs = FIRST_MS, longestMs = LONGEST_MS } = this.options;
    const ms = isFinalRefusal(error)
      ? Math.max(AFTER_REFUSAL_MS, longestMs)
      : Math.min(firstMs * 2 ** this.#failures, longestMs);
    this.#failures++;
    this.#pause = { since: Date.now(), ms, outageCount };
    this.#schedule();
  }

  /** Call this after a success, and when the playlist, profile or language changes: the next failure waits shortly again. */
  reset() {
    this.#failures = 0;
    this.#end();
  }

  /** Returns a function that ends the watching. */
  watch() {
    this.#watchers++;
    watched.add(this);
    this.#schedule();
    return () => {
      this.#watchers--;
      if (this.#watchers === 0) watched.delete(this);
      this.#schedule();
    };
  }

  /**
   * Called with the backend's first answer after an outage, so that nothing stays on its error while the rest works
   * again. What nobody watches asks on return. The next failure still waits longer than the last.
   */
  static endAllPauses() {
    outageCount++;
    for (const each of watched) each.#schedule();
  }

  #leftMs() {
    if (!this.#pause || this.#pause.outageCount !== outageCount) return 0;
    return leftOf(this.#pause.ms, this.#pause.since);
  }

  #schedule() {
    clearTimeout(this.#timer);
    if (!this.#pause || this.#watchers < 1) return;
    this.#timer = setTimeout(() => {
      this.#end();
      this.options.ask();
    }, this.#leftMs());
  }

  #end() {
    clearTimeout(this.#timer);
    this.#pause = null;
  }
}
