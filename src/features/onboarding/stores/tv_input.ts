/*
 * Keeps one phone session open at a time and polls it every three seconds until the answer is
 * something other than pending, then opens the next. Each start takes a new request from one
 * `Latest`, and the code after each API call gives up when that request is no longer current. A
 * restart or `stop` therefore silences calls that are still in flight.
 */
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import type { TvInputPayload } from '#features/playlists';
import type { TvInputApi } from '../services/tv_input_api.ts';

type Session = { kind: 'loading' | 'failed' } | { kind: 'open'; url: string };

const POLL_MS = 3000;
const SHOWN_RECEIVED_MS = 6000;

/** Waits for input from a phone. A session delivers one input, and a new session follows it at once. */
export class TvInput extends ChangeNotifier {
  #session: Session = { kind: 'loading' };
  #hasReceived = false;
  readonly #sessions = new Latest();
  #pollTimer: ReturnType<typeof setTimeout> | undefined;
  #receivedTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly api: Pick<TvInputApi, 'createTvInputSession' | 'pollTvInput'>,
    private readonly onReceived: (payload: TvInputPayload) => void,
  ) {
    super();
  }

  get session() {
    return this.#session;
  }

  /** True for a few seconds after an input has arrived. */
  get hasReceived() {
    return this.#hasReceived;
  }

  async startTvInput() {
    clearTimeout(this.#pollTimer);
    const request = this.#sessions.next();
    this.#show({ kind: 'loading' });
    const session = await this.api.createTvInputSession();
    if (!request.isCurrent) return;
    this.#show(session ? { kind: 'open', url: session.url } : { kind: 'failed' });
    // A failed creation sets no timer, so the state stays `failed` until `startTvInput` is called
    // again.
    if (session) this.#pollLater(session.code, request);
  }

  stop() {
    this.#sessions.cancel();
    clearTimeout(this.#pollTimer);
    clearTimeout(this.#receivedTimer);
  }

  #pollLater(code: string, request: PendingRequest) {
    // The next timer is set only once the answer is in, so polls of one session never overlap,
    // however slow the answer is.
    this.#pollTimer = setTimeout(async () => {
      const poll = await this.api.pollTvInput(code);
      if (!request.isCurrent) return;
      if (poll.state === 'pending') return this.#pollLater(code, request);
      if (poll.state === 'ready') this.#receive(poll.payload);
      await this.startTvInput();
    }, POLL_MS);
  }

  #receive(payload: TvInputPayload) {
    this.#hasReceived = true;
    // A second input within the six seconds starts the period afresh; the older timer would
    // otherwise end it early.
    clearTimeout(this.#receivedTimer);
    this.#receivedTimer = setTimeout(() => {
      this.#hasReceived = false;
      this.notifyListeners();
    }, SHOWN_RECEIVED_MS);
    this.onReceived(payload);
  }

  #show(session: Session) {
    this.#session = session;
    this.notifyListeners();
  }
}
