import { easeOut } from 'motion/react';
import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { PurposeTimers } from '../../page/purpose_timers.ts';
import type { FilmSeek } from '../../vod/film_seek.ts';

export type SeekDirection = -1 | 1;

/** All positions are in seconds. */
export interface SeekingView {
  /** A held arrow or a drag is moving the target while playback is paused. */
  readonly scrub: { readonly start: number; readonly target: number } | null;
  /** The sum of recent key presses, not yet sent to the engine. */
  readonly pendingTarget: number | null;
  /** Where a preview on the progress bar began. */
  readonly previewOrigin: number | null;
  /** The position is shown briefly after a jump. */
  readonly isFlashing: boolean;
}

const IDLE: SeekingView = {
  scrub: null,
  pendingTarget: null,
  previewOrigin: null,
  isFlashing: false,
};
const HOLD_MS = 450;
const TICK_MS = 200;
const DEBOUNCE_MS = 250;
const STEP_DEBOUNCE_MS = 600;
const CONSECUTIVE_MS = 450;
const FLASH_MS = 1500;
/** A drag that ends this close to its target needs no glide. */
const CLOSE_SECONDS = 2;
const GLIDE_FRAMES = 18;
const FRAME_MS = 16;

const holdStepSeconds = (ticks: number) => (ticks <= 9 ? 5 : ticks <= 24 ? 15 : 30);
const stepSeconds = (count: number) => (count <= 3 ? 10 : count <= 8 ? 30 : count <= 15 ? 60 : 120);

/** The ways a remote moves through a film: jumps that add up, growing steps and scrubbing. */
export class VodSeeking extends ChangeNotifier {
  #view = IDLE;
  #holdDirection: SeekDirection | null = null;
  #steps = { direction: 0, count: 0, atMs: 0 };
  readonly #seek: FilmSeek;
  readonly #timers: PurposeTimers;

  constructor(private readonly page: PlayerScreenState) {
    super();
    this.#seek = page.parts.seek;
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }
  /** Where playback is, or is about to be. */
  get shownSeconds() {
    return this.#view.pendingTarget ?? this.#seek.playheadSeconds;
  }

  /** Forgets everything that referred to the current stream. */
  reset() {
    this.#timers.stopAll();
    this.#holdDirection = null;
    this.#seek.resume();
    this.#seek.forget();
    this.#show(IDLE);
  }

  seekRelative(seconds: number, { debounceMs = DEBOUNCE_MS, isHeld = false } = {}) {
    this.#show({ pendingTarget: this.#seek.reach(this.shownSeconds + seconds, { isHeld }) });
    this.#flash();
    this.#timers.after('preview', debounceMs, () => this.commitPendingSeek());
  }

  /** Consecutive steps in one direction grow. A held key also pauses playback until the seek. */
  stepSeek(direction: SeekDirection, isRepeat = false) {
    if (this.#view.scrub) return;
    if (isRepeat) this.#seek.pause();
    const atMs = performance.now();
    const isConsecutive = direction === this.#steps.direction && atMs - this.#steps.atMs < CONSECUTIVE_MS;
    this.#steps = { direction, atMs, count: isConsecutive ? this.#steps.count + 1 : 1 };
    this.#seek.forgetUndo();
    this.#show({ previewOrigin: this.#view.previewOrigin ?? this.#seek.playheadSeconds });
    const step = direction * stepSeconds(this.#steps.count);
    this.seekRelative(step, { debounceMs: STEP_DEBOUNCE_MS, isHeld: isRepeat });
  }

  commitPendingSeek() {
    const { pendingTarget, previewOrigin } = this.#view;
    this.#dropPreview();
    if (pendingTarget !== null) this.#seek.to(pendingTarget, previewOrigin ?? undefined);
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
    this.#seek.pause();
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
    glide(Math.abs(to - from) <= CLOSE_SECONDS ? GLIDE_FRAMES : 0);
  }

  commitScrub() {
    const { scrub } = this.#view;
    if (!scrub) return;
    this.#show({ scrub: null });
    this.#seek.to(scrub.target, scrub.start);
    this.#flash();
  }

  cancelScrub() {
    this.#clearHold();
    this.#timers.stop('glide');
    this.#seek.resume();
    this.#show({ scrub: null, isFlashing: false });
  }

  /**
   * Cancels a scrub, else a preview, else undoes the last long jump. Returns false if there was none of them.
   */
  handleBack() {
    const { scrub, previewOrigin } = this.#view;
    this.#clearHold();
    if (scrub) this.cancelScrub();
    else if (previewOrigin !== null) {
      this.#dropPreview();
      this.#seek.resume();
    } else if (this.#seek.undo()) {
      this.#dropPreview();
      this.#flash();
    } else return false;
    return true;
  }

  /** A scrub never lands on the very end, which would start the next episode. */
  #clamp(seconds: number) {
    return Math.min(this.#seek.reach(seconds), this.page.engine.state.durationSeconds - 1);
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

  #show(change: Partial<SeekingView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
