import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PlaybackSource } from '../engine/player_engine.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';

/** What the viewer sees of his way through a film. */
export interface JumpsView {
  /** Where the player has been sent and has not arrived. */
  readonly aimSeconds: number | null;
  /** Where the last long jump began, while it can be taken back. */
  readonly undoSeconds: number | null;
  /** By double taps, all of one series together. */
  readonly tapJump: { readonly side: 'left' | 'right'; readonly seconds: number } | null;
}
const NOWHERE: JumpsView = { aimSeconds: null, undoSeconds: null, tapJump: null };

const TAP_JUMP_SECONDS = 10;
const TAP_JUMP_SHOWN_MS = 800;
/** Who jumps over the end still sees the last moments. */
const END_MARGIN_SECONDS = 8;
const LEAST_UNDO_SECONDS = 30;
const UNDO_MS = 8000;
/** After that the player has gone elsewhere. */
const LONGEST_JUMP_MS = 3000;
const ARRIVED_SECONDS = 1.5;

/** Takes a film to another place: by steps that add up, by a finger on the bar, and back again. */
export class FilmJumps extends ChangeNotifier {
  readonly #page: PlayerScreenState;
  readonly #controls: { hold(): () => void; nudge(): void };
  readonly #timers: PurposeTimers;
  #view = NOWHERE;
  #scrub: { fromSeconds: number; wasPlaying: boolean; release(): void } | null = null;
  #source: PlaybackSource | null = null;

  /** The controls stay while a finger is on the bar, and for another while after each jump. */
  constructor(page: PlayerScreenState, controls: { hold(): () => void; nudge(): void }) {
    super();
    this.#page = page;
    this.#controls = controls;
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }
  /** The picture stands still because a finger looks for another place. */
  get isScrubbing() {
    return this.#scrub !== null;
  }

  /** While the controls are on the screen. The answer ends it. */
  attach() {
    const { engine } = this.#page;
    const stops = [
      engine.subscribe(() => this.#noticeSource()),
      this.#page.hear(engine.position, (position) => this.#noticePosition(position)),
    ];
    this.#noticeSource();
    return () => {
      for (const stop of stops) stop();
      this.#timers.stopAll();
      this.cancelScrub();
    };
  }

  by(seconds: number) {
    const { launch, engine } = this.#page;
    if (launch.isLive) return;
    const { durationSeconds: duration } = engine.state;
    const from = this.#playhead;
    const target = Math.max(0, from + seconds);
    const nearEnd = duration - END_MARGIN_SECONDS;
    this.#seek(duration === 0 || target < duration ? target : from < nearEnd ? nearEnd : duration);
    this.#controls.nudge();
  }
  byTaps(side: 'left' | 'right') {
    if (this.#page.launch.isLive) return;
    const step = side === 'left' ? -TAP_JUMP_SECONDS : TAP_JUMP_SECONDS;
    this.by(step);
    const { tapJump } = this.#view;
    this.#show({ tapJump: { side, seconds: step + (tapJump?.side === side ? tapJump.seconds : 0) } });
    this.#timers.after('tapJump', TAP_JUMP_SHOWN_MS, () => this.#show({ tapJump: null }));
  }

  /** A finger has taken hold of the bar. The picture waits for it. */
  beginScrub() {
    const { engine } = this.#page;
    this.cancelScrub();
    const wasPlaying = engine.state.isPlaying;
    this.#scrub = { fromSeconds: this.#playhead, wasPlaying, release: this.#controls.hold() };
    if (wasPlaying) engine.pause();
  }
  endScrub(seconds: number) {
    // Without one, something else has begun to play under the finger.
    if (this.#scrub) this.#jump(this.#scrub.fromSeconds, seconds);
    this.cancelScrub();
  }
  /** The finger is gone without a choice. */
  cancelScrub() {
    const scrub = this.#scrub;
    this.#scrub = null;
    if (scrub?.wasPlaying) this.#page.engine.play();
    scrub?.release();
  }
  /** By a tap on the bar. */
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

  /** Places in one film mean nothing in the next. */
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
