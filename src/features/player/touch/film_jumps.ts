import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PendingRequest } from '#core/latest.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';

/** The sum of the current run of double taps. */
export interface TapJump {
  readonly side: 'left' | 'right';
  readonly seconds: number;
}

const TAP_JUMP_SECONDS = 10;
const TAP_JUMP_SHOWN_MS = 800;

/** How fingers move through a film: steps that add up, and scrubbing on the bar. */
export class FilmJumps extends ChangeNotifier {
  readonly #page: PlayerScreenState;
  readonly #controls: { hold(): () => void; nudge(): void };
  readonly #timers: PurposeTimers;
  #tapJump: TapJump | null = null;
  #scrub: { fromSeconds: number; opening: PendingRequest; release(): void } | null = null;

  /** The controls stay visible during scrubbing, and their hide timer restarts after each jump. */
  constructor(page: PlayerScreenState, controls: { hold(): () => void; nudge(): void }) {
    super();
    this.#page = page;
    this.#controls = controls;
    this.#timers = new PurposeTimers(page);
  }

  get tapJump() {
    return this.#tapJump;
  }
  /** True while a finger is on the seek bar. */
  get isScrubbing() {
    return this.#scrub !== null;
  }

  /** Call when the controls unmount. */
  detach() {
    this.#timers.stopAll();
    this.cancelScrub();
  }

  by(seconds: number) {
    const { isLive, parts } = this.#page;
    if (isLive) return;
    parts.seek.to(parts.seek.reach(parts.seek.playheadSeconds + seconds));
    this.#controls.nudge();
  }
  byTaps(side: 'left' | 'right') {
    if (this.#page.isLive) return;
    const step = side === 'left' ? -TAP_JUMP_SECONDS : TAP_JUMP_SECONDS;
    this.by(step);
    const before = this.#tapJump?.side === side ? this.#tapJump.seconds : 0;
    this.#showTapJump({ side, seconds: step + before });
    this.#timers.after('tapJump', TAP_JUMP_SHOWN_MS, () => this.#showTapJump(null));
  }

  /** Pauses the film while the finger moves along the bar. */
  beginScrub() {
    const { parts, opening } = this.#page;
    this.cancelScrub();
    this.#scrub = { fromSeconds: parts.seek.playheadSeconds, opening, release: this.#controls.hold() };
    parts.seek.pause();
  }
  endScrub(seconds: number) {
    // Another stream may have started under the finger.
    if (this.#scrub?.opening.isCurrent) this.#page.parts.seek.to(seconds, this.#scrub.fromSeconds);
    this.cancelScrub();
  }
  /** Ends the scrub without seeking. */
  cancelScrub() {
    const scrub = this.#scrub;
    if (!scrub) return;
    this.#scrub = null;
    this.#page.parts.seek.resume();
    scrub.release();
  }
  /** Seeks after a tap on the bar. */
  to(seconds: number) {
    const { seek } = this.#page.parts;
    seek.to(seconds, seek.playheadSeconds);
  }

  #showTapJump(tapJump: TapJump | null) {
    this.#tapJump = tapJump;
    this.notifyListeners();
  }
}
