import { toFailure } from '#core/services/failure.ts';
import type { FailureCode } from '#platform/contract.ts';

const MOST_OUTCOMES = 5;
const MOST_REFUSALS = 2;
const FAILURES_TO_PAUSE = 3;
const FAILURES_TO_GIVE_UP = 3;
const PROBE_INTERVAL_MS = 30_000;
const UNREACHABLE_MS = 60_000;

/** The provider did not say a word. */
const SILENCES: readonly FailureCode[] = ['dns', 'refused', 'unreachable', 'timeout', 'tls'];
/** The connection broke, but the provider is there. All other failures are our own. */
const BREAKS: readonly FailureCode[] = ['reset', 'socket', 'protocol', 'redirects'];

/** How one account gets on with its provider, and whether it makes sense to ask right now. */
export class ProviderHealth {
  /** The provider refuses the account. */
  blocked = false;
  /** Nothing gets through, for whatever reason: calls wait. */
  paused = false;
  /** The device is online, but not for this provider. */
  providerUnreachable = false;
  lastSuccessAt: number | null = null;
  readonly #refusals: boolean[] = [];
  #failures = 0;
  #silences = 0;
  #unreachableAt = 0;
  #heldSince = 0;

  constructor(private readonly now: () => number) {}

  /** While calls are held back, one at a time goes through to see whether things are better. */
  mayAsk() {
    const now = this.now();
    if (this.providerUnreachable && now - this.#unreachableAt < UNREACHABLE_MS) return 'unreachable';
    if (!this.blocked && !this.paused) return 'yes';
    if (now - this.#heldSince < PROBE_INTERVAL_MS) return 'held';
    this.#heldSince = now;
    return 'yes';
  }

  succeeded() {
    this.lastSuccessAt = this.now();
    this.#failures = 0;
    this.#silences = 0;
    this.paused = false;
    this.providerUnreachable = false;
    // One answer after a refusal for good means that the account is welcome again.
    if (this.blocked) this.#refusals.length = 0;
    this.blocked = false;
    this.#note(false);
  }

  refused() {
    // It answers, so the way to it is free.
    this.#failures = 0;
    this.#silences = 0;
    this.paused = false;
    this.providerUnreachable = false;
    this.#note(true);
    if (this.#refusals.filter(Boolean).length <= MOST_REFUSALS || this.blocked) return;
    this.blocked = true;
    this.#heldSince = this.now();
  }

  /** With something that nobody can use: an error of its own, a page for people. */
  answered() {
    this.#silences = 0;
  }

  failed(error: unknown, isOnline: boolean) {
    const { code } = toFailure(error);
    const isSilence = SILENCES.includes(code);
    if (!isSilence && !BREAKS.includes(code)) return;
    this.#failures++;
    this.#silences = isSilence ? this.#silences + 1 : 0;
    if (this.#failures >= FAILURES_TO_PAUSE) {
      if (!this.paused) this.#heldSince = this.now();
      this.paused = true;
    }
    if (this.#silences >= FAILURES_TO_GIVE_UP && isOnline) {
      this.providerUnreachable = true;
      this.#unreachableAt = this.now();
    }
  }

  #note(isRefusal: boolean) {
    this.#refusals.push(isRefusal);
    if (this.#refusals.length > MOST_OUTCOMES) this.#refusals.shift();
  }
}
