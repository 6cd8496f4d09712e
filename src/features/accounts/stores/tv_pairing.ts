import type { ParseKeysWithoutVariables } from 'i18next';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { type PairingCode, pairingErrorText, type TvPairingApi } from '../services/tv_pairing_api.ts';

export type TvPairingState =
  /** `isRetry`: the viewer asked for it after a failure. */
  | { kind: 'generating'; isRetry: boolean }
  /** `until` only drives the countdown; the backend decides when a code has expired. */
  | ({ kind: 'waiting'; until: number } & PairingCode)
  | { kind: 'paired' }
  | { kind: 'failed'; error: ParseKeysWithoutVariables };

const CODE_MS = 300_000;
const BETWEEN_POLLS_MS = 3000;
const LONGEST_PAUSE_MS = 24_000;
const MOST_FAILURES = 5;
const log = createLog('TV Pairing');

/**
 * Shows a pairing code and polls until a phone has approved this television. A new
 * code cancels the previous one.
 */
export class TvPairing extends ChangeNotifier {
  #state: TvPairingState = { kind: 'generating', isRetry: false };
  readonly #codes = new Latest();

  constructor(
    private readonly pairing: Pick<TvPairingApi, 'createCode' | 'readStatus'>,
    /** Opens a separate session for the television. */
    private readonly signIn: (refreshToken: string) => Promise<void>,
  ) {
    super();
  }

  get state() {
    return this.#state;
  }

  /** Requests a new code and abandons the previous one. */
  start() {
    void this.#run(this.#codes.next());
  }

  stop() {
    this.#codes.cancel();
  }

  async #run(request: PendingRequest) {
    this.#show(request, { kind: 'generating', isRetry: this.#state.kind === 'failed' });
    try {
      const code = await this.pairing.createCode();
      this.#show(request, { kind: 'waiting', until: Date.now() + CODE_MS, ...code });
      const refreshToken = await this.#waitForPhone(request, code.code);
      if (!request.isCurrent) return;
      if (!refreshToken) return this.start();
      this.#show(request, { kind: 'paired' });
      await this.signIn(refreshToken);
    } catch (error) {
      log('given up:', toFailure(error));
      this.#show(request, { kind: 'failed', error: pairingErrorText(error, 'television') });
    }
  }

  /** Null when the code has expired. Fails after several failures in a row. */
  async #waitForPhone(request: PendingRequest, code: string) {
    let failures = 0;
    while (request.isCurrent) {
      await pause(Math.min(BETWEEN_POLLS_MS * 2 ** failures, LONGEST_PAUSE_MS));
      if (!request.isCurrent) break;
      try {
        const status = await this.pairing.readStatus(code);
        failures = 0;
        if (status.kind === 'validated') return status.refreshToken;
        if (status.kind === 'expired') break;
      } catch (error) {
        if (++failures > MOST_FAILURES) throw error;
        log(`poll error #${failures}:`, toFailure(error));
      }
    }
    return null;
  }

  #show(request: PendingRequest, state: TvPairingState) {
    if (!request.isCurrent) return;
    this.#state = state;
    this.notifyListeners();
  }
}
