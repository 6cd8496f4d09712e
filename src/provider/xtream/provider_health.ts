import { toFailure } from '#core/services/failure.ts';
import type { FailureCode } from '#platform/contract.ts';

const MOST_OUTCOMES = 5;
const MOST_REFUSALS = 2;
const FAILURES_TO_PAUSE = 3;
const FAILURES_TO_GIVE_UP = 3;
const PROBE_INTERVAL_MS = 30_000;
const UNREACHABLE_MS = 60_000;

/** Failures in which the provider did not respond at all. */
const SILENCES: readonly FailureCode[] = ['dns', 'refused', 'unreachable', 'timeout', 'tls'];
/** The connection broke, but the provider is there. All other failures are our own. */
const BREAKS: readonly FailureCode[] = ['reset', 'socket', 'protocol', 'redirects'];

/** The request that names no action returns the account. */
export const ACCOUNT = '';
const GUIDE_ACTIONS = ['get_short_epg', 'get_simple_data_table'];

/** Tracks an account's failures with its provider, and decides whether a request is worth making now. */
export class ProviderHealth {
  /** The provider refuses the account. */
  blocked = false;
  /** Nothing gets through, for whatever reason: calls wait. */
  paused = false;
  /** The device is online, but not for this provider. */
  providerUnreachable = false;
  lastSuccessAt: number | null = null;
  /** What was refused among the last outcomes; null for a success. */
  readonly #refusals: (string | null)[] = [];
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
    // One success after the account was blocked means that it is accepted again.
    if (this.blocked) this.#refusals.length = 0;
    this.blocked = false;
    this.#note(null);
  }

  /**
   * Some providers refuse only their guide, however often they are asked. So only refusals of different things, or of the
   * account itself, show that the account is refused.
   */
  refused(action: string) {
    // A refusal shows that the provider is reachable.
    this.#failures = 0;
    this.#silences = 0;
    this.paused = false;
    this.providerUnreachable = false;
    this.#note(GUIDE_ACTIONS.includes(action) ? 'guide' : action);
    const refused = this.#refusals.filter((each) => each !== null);
    const isAccount = refused.includes(ACCOUNT) || new Set(refused).size > 1;
    if (refused.length <= MOST_REFUSALS || !isAccount || this.blocked) return;
    this.blocked = true;
    this.#heldSince = this.now();
  }

  /** Records a response that is unusable, such as a server error or an HTML page. */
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

  #note(refusal: string | null) {
    this.#refusals.push(refusal);
    if (this.#refusals.length > MOST_OUTCOMES) this.#refusals.shift();
  }
}
