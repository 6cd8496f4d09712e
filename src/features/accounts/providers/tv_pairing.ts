import type { ParseKeysWithoutVariables } from 'i18next';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { type PairingCode, type PairingService, pairingErrorText } from '../services/pairing_service.ts';

export type TvPairingState =
  /** `isRetry`: the viewer asked for it after a failure. */
  | { kind: 'generating'; isRetry: boolean }
  /** `until` is for the viewer's eyes only: the backend says when a code has expired. */
  | ({ kind: 'waiting'; until: number } & PairingCode)
  | { kind: 'paired' }
  | { kind: 'failed'; error: ParseKeysWithoutVariables };

const CODE_MS = 300_000;
const BETWEEN_POLLS_MS = 3000;
const LONGEST_PAUSE_MS = 24_000;
const MOST_FAILURES = 5;
const log = createLog('TV Pairing');

/** Shows a code and waits until a phone has let this television in. Each code has a life of its own. */
export class TvPairing extends ChangeNotifier {
  #state: TvPairingState = { kind: 'generating', isRetry: false };
  readonly #codes = new Latest();

  constructor(
    private readonly pairing: Pick<PairingService, 'createCode' | 'readStatus'>,
    /** Opens a session of the television's own. */
    private readonly signIn: (refreshToken: string) => Promise<void>,
  ) {
    super();
  }

  get state() {
    return this.#state;
  }

  /** With a new code; the one before is forgotten. */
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
