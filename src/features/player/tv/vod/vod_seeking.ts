import { easeOut } from 'motion/react';
import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { PurposeTimers } from '../../page/purpose_timers.ts';

export type SeekDirection = -1 | 1;

/** All positions are in seconds. */
export interface SeekingView {
  /** A held arrow or a drag is moving the target while playback is paused. */
  readonly scrub: { readonly start: number; readonly target: number } | null;
  /** The sum of recent key presses, not yet sent to the engine. */
  readonly pendingTarget: number | null;
  /** Where a preview on the progress bar began. */
  readonly previewOrigin: number | null;
  /** The last seek, shown until the engine gets there. */
  readonly landingTarget: number | null;
  /** Where Back returns to after a long jump. */
  readonly undoPosition: number | null;
  /** The position is shown briefly after a jump. */
  readonly isFlashing: boolean;
}

const IDLE: SeekingView = {
  scrub: null,
  pendingTarget: null,
  previewOrigin: null,
  landingTarget: null,
  undoPosition: null,
  isFlashing: false,
};
const HOLD_MS = 450;
const TICK_MS = 200;
const DEBOUNCE_MS = 250;
const STEP_DEBOUNCE_MS = 600;
const CONSECUTIVE_MS = 450;
const FLASH_MS = 1500;
const UNDO_MS = 8000;
const UNDO_FROM_SECONDS = 30;
const LANDED_WITHIN_SECONDS = 2;
const LANDING_MS = 5000;
const GLIDE_FRAMES = 18;
const FRAME_MS = 16;

const holdStepSeconds = (ticks: number) => (ticks <= 9 ? 5 : ticks <= 24 ? 15 : 30);
const stepSeconds = (count: number) => (count <= 3 ? 10 : count <= 8 ? 30 : count <= 15 ? 60 : 120);

/** The ways a remote moves through a film: jumps that add up, growing steps, scrubbing, and undo. */
export class VodSeeking extends ChangeNotifier {
  #view = IDLE;
  #isPausedForScrub = false;
  #holdDirection: SeekDirection | null = null;
  #steps = { direction: 0, count: 0, atMs: 0 };
  readonly #timers: PurposeTimers;

  constructor(private readonly page: PlayerScreenState) {
    super();
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }
  /** True if the current pause was caused by scrubbing and not by the viewer. */
  get isPausedForScrub() {
    return this.#isPausedForScrub;
  }
  /** Where playback is, or is about to be. */
  get shownSeconds() {
    return this.#view.pendingTarget ?? this.#view.landingTarget ?? this.page.engine.state.positionSeconds;
  }

  /** Returns a function that disconnects it. */
  attach() {
    const stop = this.page.listen(this.page.engine.position, (seconds) => {
      const { landingTarget } = this.#view;
      if (landingTarget !== null && Math.abs(seconds - landingTarget) < LANDED_WITHIN_SECONDS)
        this.#show({ landingTarget: null });
    });
    return () => {
      stop();
      this.reset();
    };
  }

  /** Forgets everything that referred to the current stream. */
  reset() {
    this.#timers.stopAll();
    this.#holdDirection = null;
    this.#resume();
    this.#show(IDLE);
  }

  seekRelative(seconds: number, debounceMs = DEBOUNCE_MS) {
    const end = this.page.engine.state.durationSeconds || Number.POSITIVE_INFINITY;
    this.#show({ pendingTarget: Math.min(end, Math.max(0, this.shownSeconds + seconds)) });
    this.#flash();
    this.#timers.after('preview', debounceMs, () => this.commitPendingSeek());
  }

  /** Consecutive steps in one direction grow. A held key also pauses playback until the seek. */
  stepSeek(direction: SeekDirection, isRepeat = false) {
    if (this.#view.scrub) return;
    if (isRepeat) this.#pause();
    const atMs = performance.now();
    const isConsecutive = direction === this.#steps.direction && atMs - this.#steps.atMs < CONSECUTIVE_MS;
    this.#steps = { direction, atMs, count: isConsecutive ? this.#steps.count + 1 : 1 };
    const { previewOrigin, landingTarget } = this.#view;
    const origin = previewOrigin ?? landingTarget ?? this.page.engine.state.positionSeconds;
    this.#show({ undoPosition: null, previewOrigin: origin });
    this.seekRelative(direction * stepSeconds(this.#steps.count), STEP_DEBOUNCE_MS);
  }

  commitPendingSeek() {
    const { pendingTarget, previewOrigin } = this.#view;
    this.#dropPreview();
    if (pendingTarget !== null) this.#seek(pendingTarget, previewOrigin);
  }

  startScrubHold(direction: SeekDirection) {
    if (this.#holdDirection === direction) return;
    this.#holdDirection = direction;
    const tick = (ticks: number) => {
      const { scrub } = this.#view;
      if (!scrub) return;
      if (ticks > 0) this.scrubTo(scrub.target + direction * holdStepSeconds(ticks));
      this.#timers.after('hold', TICK_MS, () => tick(ticks + 1));
    };
    this.#timers.after('hold', HOLD_MS, () => {
      this.beginScrub();
      tick(0);
    });
  }

  /** Seeks to the scrubbed position, or 10 s after a short press. Returns false if no key was held. */
  releaseScrubHold({ tapSeeks = true } = {}) {
    const direction = this.#holdDirection;
    if (direction === null) return false;
    this.#clearHold();
    if (this.#view.scrub) this.commitScrub();
    else if (tapSeeks) this.seekRelative(direction * 10);
    return true;
  }

  beginScrub() {
    if (this.page.engine.state.durationSeconds <= 0) return;
    const start = this.shownSeconds;
    this.#dropPreview();
    this.#show({ scrub: { start, target: start }, isFlashing: false });
    this.#pause();
  }

  scrubTo(seconds: number) {
    const { scrub } = this.#view;
    if (scrub) this.#show({ scrub: { ...scrub, target: this.#clamp(seconds) } });
  }

  /** Ends a drag. A far target is approached in a short glide before the seek. */
  glideTo(seconds: number) {
    const from = this.#view.scrub?.target;
    if (from === undefined) return;
    const to = this.#clamp(seconds);
    const glide = (frame: number) => {
      this.scrubTo(from + (to - from) * easeOut(frame / GLIDE_FRAMES));
      if (frame === GLIDE_FRAMES) this.commitScrub();
      else this.#timers.after('glide', FRAME_MS, () => glide(frame + 1));
    };
    glide(Math.abs(to - from) <= LANDED_WITHIN_SECONDS ? GLIDE_FRAMES : 0);
  }

  commitScrub() {
    const { scrub } = this.#view;
    if (!scrub) return;
    this.#show({ scrub: null });
    this.#seek(scrub.target, scrub.start);
    this.#flash();
  }

  cancelScrub() {
    this.#clearHold();
    this.#timers.stop('glide');
    this.#resume();
    this.#show({ scrub: null, isFlashing: false });
  }

  /** Cancels a scrub, else a preview, else undoes the last long jump. Returns false if there was none of them. */
  handleBack() {
    const { scrub, previewOrigin, undoPosition } = this.#view;
    this.#clearHold();
    if (scrub) this.cancelScrub();
    else if (previewOrigin !== null) {
      this.#dropPreview();
      this.#resume();
    } else if (undoPosition !== null) {
      this.#dropPreview();
      this.#show({ undoPosition: null });
      this.#seek(undoPosition, null);
      this.#flash();
    } else return false;
    return true;
  }

  #seek(target: number, from: number | null) {
    if (from !== null && Math.abs(target - from) >= UNDO_FROM_SECONDS) {
      this.#show({ undoPosition: from });
      this.#timers.after('undo', UNDO_MS, () => this.#show({ undoPosition: null }));
    }
    this.#show({ landingTarget: target });
    // A seek can land past its target, and the bar would then stay there for good.
    this.#timers.after('landing', LANDING_MS, () => this.#show({ landingTarget: null }));
    this.page.engine.seek(target);
    this.#resume();
  }

  /** A scrub never lands on the very end, which would start the next episode. */
  #clamp(seconds: number) {
    return Math.max(0, Math.min(seconds, this.page.engine.state.durationSeconds - 1));
  }

  #dropPreview() {
    this.#timers.stop('preview');
    this.#steps = { ...this.#steps, count: 0 };
    this.#show({ pendingTarget: null, previewOrigin: null });
  }

  #clearHold() {
    this.#timers.stop('hold');
    this.#holdDirection = null;
  }

  #flash() {
    this.#show({ isFlashing: true });
    this.#timers.after('flash', FLASH_MS, () => this.#show({ isFlashing: false }));
  }

  #pause() {
    if (this.#isPausedForScrub || !this.page.engine.state.isPlaying) return;
    this.#isPausedForScrub = true;
    this.page.engine.pause();
  }

  #resume() {
    if (this.#isPausedForScrub) this.page.engine.play();
    this.#isPausedForScrub = false;
  }

  #show(change: Partial<SeekingView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
