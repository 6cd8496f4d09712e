import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PlaybackSource } from '../engine/player_engine.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';

export interface JumpsView {
  /** The target of a seek that is still under way. */
  readonly aimSeconds: number | null;
  /** The position before the last long jump, while it can be undone. */
  readonly undoSeconds: number | null;
  /** The sum of the current run of double taps. */
  readonly tapJump: { readonly side: 'left' | 'right'; readonly seconds: number } | null;
}
const NOWHERE: JumpsView = { aimSeconds: null, undoSeconds: null, tapJump: null };

const TAP_JUMP_SECONDS = 10;
const TAP_JUMP_SHOWN_MS = 800;
/** A jump past the end stops this far before it. */
const END_MARGIN_SECONDS = 8;
const LEAST_UNDO_SECONDS = 30;
const UNDO_MS = 8000;
/** After this long, the target is dropped even if the player never reached it. */
const LONGEST_JUMP_MS = 3000;
const ARRIVED_SECONDS = 1.5;

/** Seeking in a film: steps that add up, scrubbing on the bar, and undo. */
export class FilmJumps extends ChangeNotifier {
  readonly #page: PlayerScreenState;
  readonly #controls: { hold(): () => void; nudge(): void };
  readonly #timers: PurposeTimers;
  #view = NOWHERE;
  #scrub: { fromSeconds: number; wasPlaying: boolean; release(): void } | null = null;
  #source: PlaybackSource | null = null;

  /** The controls stay visible during scrubbing, and their hide timer restarts after each jump. */
  constructor(page: PlayerScreenState, controls: { hold(): () => void; nudge(): void }) {
    super();
    this.#page = page;
    this.#controls = controls;
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }
  /** True while the film is paused only because a finger is on the seek bar. */
  get isScrubbing() {
    return this.#scrub !== null;
  }

  /** Call when the controls mount. Returns a function that detaches. */
  attach() {
    const { engine } = this.#page;
    const stops = [
      engine.subscribe(() => this.#noticeSource()),
      this.#page.listen(engine.position, (position) => this.#noticePosition(position)),
    ];
    this.#noticeSource();
    return () => {
      for (const stop of stops) stop();
      this.#timers.stopAll();
      this.cancelScrub();
    };
  }

  by(seconds: number) {
    const { isLive, engine } = this.#page;
    if (isLive) return;
    const { durationSeconds: duration } = engine.state;
    const from = this.#playhead;
    const target = Math.max(0, from + seconds);
    const nearEnd = duration - END_MARGIN_SECONDS;
    this.#seek(duration === 0 || target < duration ? target : from < nearEnd ? nearEnd : duration);
    this.#controls.nudge();
  }
  byTaps(side: 'left' | 'right') {
    if (this.#page.isLive) return;
    const step = side === 'left' ? -TAP_JUMP_SECONDS : TAP_JUMP_SECONDS;
    this.by(step);
    const { tapJump } = this.#view;
    this.#show({ tapJump: { side, seconds: step + (tapJump?.side === side ? tapJump.seconds : 0) } });
    this.#timers.after('tapJump', TAP_JUMP_SHOWN_MS, () => this.#show({ tapJump: null }));
  }

  /** Pauses the film while the finger moves along the bar. */
  beginScrub() {
    const { engine } = this.#page;
    this.cancelScrub();
    const wasPlaying = engine.state.isPlaying;
    this.#scrub = { fromSeconds: this.#playhead, wasPlaying, release: this.#controls.hold() };
    if (wasPlaying) engine.pause();
  }
  endScrub(seconds: number) {
    // There is no scrub if another stream started under the finger.
    if (this.#scrub) this.#jump(this.#scrub.fromSeconds, seconds);
    this.cancelScrub();
  }
  /** Ends the scrub without seeking. */
  cancelScrub() {
    const scrub = this.#scrub;
    this.#scrub = null;
    if (scrub?.wasPlaying) this.#page.engine.play();
    scrub?.release();
  }
  /** Seeks after a tap on the bar. */
  to(seconds: number) {
    this.#jump(this.#playhead, seconds);
  }
  undo() {
    const { undoSeconds } = this.#view;
    if (undoSeconds === null) return;
    this.#timers.stop('undo');
    this.#show({ undoSeconds: null });
    this.#seek(undoSeconds);
  }

  /** Quick jumps add up, however long the player takes for each. */
  get #playhead() {
    return this.#view.aimSeconds ?? this.#page.engine.state.positionSeconds;
  }

  #jump(from: number, to: number) {
    this.#seek(to);
    if (Math.abs(to - from) < LEAST_UNDO_SECONDS) return;
    this.#show({ undoSeconds: from });
    this.#timers.after('undo', UNDO_MS, () => this.#show({ undoSeconds: null }));
  }

  #seek(seconds: number) {
    this.#page.engine.seek(seconds);
    this.#show({ aimSeconds: seconds });
    this.#timers.after('aim', LONGEST_JUMP_MS, () => this.#show({ aimSeconds: null }));
  }

  /** A new stream clears the seek target and the undo offer. */
  #noticeSource() {
    const { source } = this.#page.engine.state;
    if (source === this.#source) return;
    this.#source = source;
    this.#scrub?.release();
    this.#scrub = null;
    this.#show(NOWHERE);
  }

  #noticePosition(position: number) {
    const { aimSeconds } = this.#view;
    if (aimSeconds === null || Math.abs(position - aimSeconds) > ARRIVED_SECONDS) return;
    this.#timers.stop('aim');
    this.#show({ aimSeconds: null });
  }

  #show(change: Partial<JumpsView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
