import { createLog } from '#core/log.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { MOST_REOPENINGS, StallDetector } from './stall_detector.ts';

const EVERY_MS = 2000;
const log = createLog('Player');

/** Reopens a channel that stalls without an error, and shows the cause when reopening does not help. */
export class StallWatch implements PlayerPart {
  #detector = new StallDetector();

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    if (this.page.isLive) this.page.every(EVERY_MS, () => this.#check());
  }

  /** Call before another stream is opened. */
  reset() {
    this.#detector = new StallDetector();
    this.page.parts.playbackErrors.forget();
    const { isReconnecting, stall } = this.page.view;
    if (isReconnecting || stall) this.page.show({ isReconnecting: false, stall: null });
  }

  retry() {
    this.reset();
    this.page.show({ errorMessage: null });
    this.#reopen();
  }

  /** Reopens the channel after an error that seems to be over. Returns false when that has been in vain before. */
  reopenAfterError() {
    if (!this.page.parts.videoReadiness.hadPicture || !this.#detector.mayReopen()) return false;
    this.page.show({ errorMessage: null });
    this.#reopen();
    return true;
  }

  #check() {
    const { engine, parts, view } = this.page;
    if (view.isLoading || view.isReconnecting || view.stall || view.errorMessage !== null) return;
    const action = this.#detector.sample({ ...engine.state, hadPicture: parts.videoReadiness.hadPicture });
    if (action === 'none') return;
    const { kind, reopenings } = this.#detector;
    const position = Math.floor(engine.state.positionSeconds);
    log(`Stall (${kind}) at ${position}s — retry ${reopenings}/${MOST_REOPENINGS}`);
    if (action === 'reopen') return this.#reopen();
    this.page.show({ stall: { cause: null } });
    void parts.playbackErrors.diagnose();
  }

  #reopen() {
    this.page.show({ isReconnecting: true });
    void this.page.parts.liveStream.openAgain(() => this.page.show({ isReconnecting: false }));
  }
}
