import { ChangeNotifier } from '#core/change_notifier.ts';
import { showWarningToast } from '#kit/overlays/toasts.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';

export interface FilmSeekView {
  /** The target of the last seek, until the player gets there. */
  readonly landingSeconds: number | null;
  /** The position before the last long jump, while it can be undone. */
  readonly undoSeconds: number | null;
}
const IDLE: FilmSeekView = { landingSeconds: null, undoSeconds: null };

const LANDED_WITHIN_SECONDS = 2;
/** A seek can land past its target, and the bar would then stay there for good. */
const LONGEST_LANDING_MS = 5000;
const LEAST_UNDO_SECONDS = 30;
const UNDO_MS = 8000;
/** A jump past the end stops this far before it. */
const END_MARGIN_SECONDS = 8;
/** A jump does not land to the millisecond. */
const SLACK_SECONDS = 1;

/**
 * Seeks in a film for both layouts: where it is about to be, the pause while the
 * viewer aims, and the way back.
 */
export class FilmSeek extends ChangeNotifier implements PlayerPart {
  #view = IDLE;
  #isPausing = false;
  readonly #timers: PurposeTimers;

  constructor(private readonly page: PlayerScreenState) {
    super();
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }
  /** Where playback is, or is about to be, so that quick jumps add up. */
  get playheadSeconds() {
    return this.#view.landingSeconds ?? this.page.engine.state.positionSeconds;
  }
  /** True if the current pause is part of a seek and not the viewer's. */
  get isPausing() {
    return this.#isPausing;
  }

  start() {
    if (this.page.isLive) return;
    this.page.listen(this.page.engine.position, (seconds) => {
      const { landingSeconds } = this.#view;
      if (landingSeconds !== null && Math.abs(seconds - landingSeconds) < LANDED_WITHIN_SECONDS)
        this.#show({ landingSeconds: null });
    });
    this.page.listen(this.page.engine.seekRefusals, () => this.#explainRefusal());
  }

  beforeOpening() {
    // The new stream plays anyway.
    this.#isPausing = false;
    this.forget();
  }

  /**
   * Where a jump to this place leads. One past the end stops shortly before it. Only from there another one ends the
   * film, and never a key that is still held.
   */
  reach(seconds: number, { isHeld = false } = {}) {
    const { positionSeconds, durationSeconds } = this.page.engine.state;
    const target = Math.max(0, seconds);
    if (durationSeconds === 0 || target < durationSeconds) return target;
    const nearEnd = Math.max(0, durationSeconds - END_MARGIN_SECONDS);
    if (positionSeconds < nearEnd - SLACK_SECONDS) return nearEnd;
    return isHeld ? Math.max(nearEnd, positionSeconds) : durationSeconds;
  }

  /** With `from`, a long jump can be undone for a while. */
  to(seconds: number, from?: number) {
    if (from !== undefined && Math.abs(seconds - from) >= LEAST_UNDO_SECONDS) {
      this.#show({ undoSeconds: from });
      this.#timers.after('undo', UNDO_MS, () => this.forgetUndo());
    }
    this.#show({ landingSeconds: seconds });
    this.#timers.after('landing', LONGEST_LANDING_MS, () => this.#show({ landingSeconds: null }));
    this.page.engine.seek(seconds);
    this.resume();
  }

  /** Returns false if there is nothing to undo. */
  undo() {
    const { undoSeconds } = this.#view;
    if (undoSeconds === null) return false;
    this.forgetUndo();
    this.to(undoSeconds);
    return true;
  }

  /** Pauses the film while the viewer looks for a place, until `to` or `resume`. */
  pause() {
    if (this.#isPausing || !this.page.engine.state.isPlaying) return;
    this.#isPausing = true;
    this.page.engine.pause();
  }
  resume() {
    if (this.#isPausing) this.page.engine.play();
    this.#isPausing = false;
  }

  forgetUndo() {
    this.#timers.stop('undo');
    this.#show({ undoSeconds: null });
  }
  /** Forgets everything that referred to the current stream. */
  forget() {
    this.#timers.stopAll();
    this.#show(IDLE);
  }

  #explainRefusal() {
    const { services } = this.page;
    this.forget();
    showWarningToast(services, services.texts.t('playerControls.cannotSeek'));
  }

  #show(change: Partial<FilmSeekView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
