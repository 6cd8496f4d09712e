import { ChangeNotifier } from '../../../core/change_notifier.ts';
import type { LiveChannel } from '../../../sources/catalogue/records.ts';
import type { PlaybackSource } from '../engine/player_engine.ts';
import type { ControlsLink } from '../page/controls_link.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { TouchActions, TouchSituation } from './touch_gestures.ts';

/** What lies over the picture, apart from what the page tells by itself. */
export interface ControlsView {
  readonly isShown: boolean;
  /** Nothing answers a touch but the button that ends this. */
  readonly isLocked: boolean;
  /** The viewer wanted something of the locked screen: shows him the way out. */
  readonly lockedTouches: number;
  /** Runs at double speed for as long as the finger stays. */
  readonly isBoosted: boolean;
  /** 0 to 1, while it is being changed. */
  readonly volume: number | null;
  /** By double taps, all of one series together. */
  readonly tapJump: { readonly side: 'left' | 'right'; readonly seconds: number } | null;
  readonly zap: { readonly channel: LiveChannel; readonly isShown: boolean } | null;
  /** One of the panels of live television that need the room of the other buttons. */
  readonly isPanelOpen: boolean;
  /** Where the player has been sent and has not arrived. */
  readonly aimSeconds: number | null;
  /** Where the last long jump began, while it can be taken back. */
  readonly undoSeconds: number | null;
}

const HIDE_MS = 4000;
const ZAP_PANEL_MS = 1500;
const ZAP_PANEL_AFTER_TOUCH_MS = 2000;
export const ZAP_FADE_MS = 300;
const TAP_JUMP_SECONDS = 10;
const TAP_JUMP_SHOWN_MS = 800;
/** Who jumps over the end still sees the last moments. */
const END_MARGIN_SECONDS = 8;
const LEAST_UNDO_SECONDS = 30;
const UNDO_MS = 8000;
/** After that the player has gone elsewhere. */
const LONGEST_JUMP_MS = 3000;
const ARRIVED_SECONDS = 1.5;

/** The touch controls without their drawing: when they come and go, and what the fingers do to the film. */
export class TouchControls extends ChangeNotifier implements TouchActions, ControlsLink {
  readonly page: PlayerScreenState;
  #view: ControlsView = {
    ...{ isShown: true, isLocked: false, lockedTouches: 0, isBoosted: false, isPanelOpen: false },
    ...{ volume: null, tapJump: null, zap: null, aimSeconds: null, undoSeconds: null },
  };
  #holds = 0;
  #isZapHeld = false;
  #speedBefore = 1;
  #scrub: { fromSeconds: number; wasPlaying: boolean; release(): void } | null = null;
  #source: PlaybackSource | null = null;
  readonly #timers = new Map<string, () => void>();
  #stopHearing: (() => void)[] = [];

  constructor(page: PlayerScreenState) {
    super();
    this.page = page;
  }

  get view() {
    return this.#view;
  }
  /** The picture stands still because a finger looks for another place. */
  get isScrubbing() {
    return this.#scrub !== null;
  }

  /** While they are on the screen. The answer takes them off it. */
  attach() {
    const { page } = this;
    page.controls = this;
    this.#stopHearing = [
      page.subscribe(() => page.view.errorMessage !== null && this.endBoost()),
      page.engine.subscribe(() => this.#noticeSource()),
      page.hear(page.engine.position, (position) => this.#noticePosition(position)),
    ];
    this.#noticeSource();
    this.showControls();
    return () => {
      if (page.controls === this) page.controls = null;
      for (const stop of this.#stopHearing) stop();
      for (const stop of this.#timers.values()) stop();
      this.cancelScrub();
      this.endBoost();
    };
  }

  showControls() {
    this.#show({ isShown: true });
    this.#hideLater();
  }
  hideControls() {
    this.#stop('hide');
    this.#show({ isShown: false });
  }
  toggleControls() {
    if (this.#view.isLocked) return;
    if (this.#view.isShown) this.hideControls();
    else this.showControls();
  }
  /** The viewer is still busy with them. */
  nudge() {
    if (this.#view.isShown) this.#hideLater();
  }
  /** They stay until the answer is called, by whatever needs them: an open menu, a finger on the bar. */
  hold() {
    let isHeld = true;
    this.#holds++;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      this.#holds--;
      this.nudge();
    };
  }
  /** As `hold`, and the buttons in the middle make room. */
  openPanel() {
    const release = this.hold();
    this.#show({ isPanelOpen: true });
    return () => {
      this.#show({ isPanelOpen: false });
      release();
    };
  }

  toggleLock() {
    const isLocked = !this.#view.isLocked;
    this.#show({ isLocked });
    if (isLocked) this.hideControls();
    else this.showControls();
  }
  /** A locked screen also keeps the film open. */
  handleBack() {
    if (this.#view.isLocked) this.touchLocked();
    return this.#view.isLocked;
  }
  touchLocked() {
    this.#show({ lockedTouches: this.#view.lockedTouches + 1 });
  }

  /** For `TouchGestures`, with the size of their surface. */
  situation(size: { width: number; height: number }): TouchSituation {
    const { launch, view, parts } = this.page;
    return {
      ...{ isLive: launch.isLive, isLocked: this.#view.isLocked, isZoomed: parts.zoom.isZoomed },
      ...{ areControlsShown: this.#view.isShown, hasError: view.errorMessage !== null },
      ...{ width: size.width, height: size.height },
    };
  }

  /** Through the list that the viewer came from, round and round. */
  zap(step: 1 | -1) {
    const { launch, view } = this.page;
    const channels = launch.zapChannels ?? [];
    const index = channels.findIndex(({ streamId }) => streamId === view.channel?.streamId);
    if (this.#isZapHeld || index < 0 || channels.length < 2) return;
    this.zapTo(channels.at((index + step) % channels.length)!);
  }
  zapTo(channel: LiveChannel) {
    void this.page.parts.channels.switchChannel(channel);
    if (!this.#view.zap?.isShown) this.hideControls();
    this.#show({ zap: { channel, isShown: true } });
    if (this.#isZapHeld) this.#stop('zap');
    else this.#hideZapPanel(ZAP_PANEL_MS);
  }
  /** A finger is on the panel. */
  holdZapPanel() {
    this.#isZapHeld = true;
    this.#stop('zap');
  }
  releaseZapPanel() {
    if (!this.#isZapHeld) return;
    this.#isZapHeld = false;
    this.#hideZapPanel(ZAP_PANEL_AFTER_TOUCH_MS);
  }

  changeVolume(by: number) {
    const volume = Math.min(1, Math.max(0, this.page.view.volume + by));
    this.page.parts.sound.setVolume(volume);
    this.#show({ volume });
  }
  endVolumeChange() {
    this.#show({ volume: null });
  }

  beginBoost() {
    if (this.page.launch.isLive) return;
    this.#speedBefore = this.page.engine.state.speed;
    this.page.engine.setSpeed(2);
    this.#show({ isBoosted: true });
  }
  endBoost() {
    if (!this.#view.isBoosted) return;
    this.page.engine.setSpeed(this.#speedBefore);
    this.#show({ isBoosted: false });
  }

  beginPinch: TouchActions['beginPinch'] = (focus) => this.page.parts.zoom.beginPinch(focus);
  updatePinch: TouchActions['updatePinch'] = (focus, scale) => this.page.parts.zoom.updatePinch(focus, scale);
  endPinch = () => this.page.parts.zoom.endPinch();
  beginDrag = () => this.page.parts.zoom.beginDrag();
  updateDrag: TouchActions['updateDrag'] = (by) => this.page.parts.zoom.updateDrag(by);
  endDrag = () => this.page.parts.zoom.endDrag();
  resetZoom = () => this.page.parts.zoom.reset();

  seekBy(seconds: number) {
    const { launch, engine } = this.page;
    if (launch.isLive) return;
    const { durationSeconds: duration } = engine.state;
    const from = this.#playhead;
    const target = Math.max(0, from + seconds);
    const nearEnd = duration - END_MARGIN_SECONDS;
    this.seekTo(duration === 0 || target < duration ? target : from < nearEnd ? nearEnd : duration);
    this.nudge();
  }
  seekByTaps(side: 'left' | 'right') {
    if (this.page.launch.isLive) return;
    const step = side === 'left' ? -TAP_JUMP_SECONDS : TAP_JUMP_SECONDS;
    this.seekBy(step);
    const { tapJump } = this.#view;
    this.#show({ tapJump: { side, seconds: step + (tapJump?.side === side ? tapJump.seconds : 0) } });
    this.#after('tapJump', TAP_JUMP_SHOWN_MS, () => this.#show({ tapJump: null }));
  }
  seekTo(seconds: number) {
    this.page.engine.seek(seconds);
    this.#show({ aimSeconds: seconds });
    this.#after('aim', LONGEST_JUMP_MS, () => this.#show({ aimSeconds: null }));
  }

  /** A finger has taken hold of the bar. The picture waits for it. */
  beginScrub() {
    const { engine } = this.page;
    this.cancelScrub();
    const wasPlaying = engine.state.isPlaying;
    this.#scrub = { fromSeconds: this.#playhead, wasPlaying, release: this.hold() };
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
    if (scrub?.wasPlaying) this.page.engine.play();
    scrub?.release();
  }
  /** By a tap on the bar. */
  jumpTo(seconds: number) {
    this.#jump(this.#playhead, seconds);
  }
  undoJump() {
    const { undoSeconds } = this.#view;
    if (undoSeconds === null) return;
    this.#stop('undo');
    this.#show({ undoSeconds: null });
    this.seekTo(undoSeconds);
  }

  /** Quick jumps add up, however long the player takes for each. */
  get #playhead() {
    return this.#view.aimSeconds ?? this.page.engine.state.positionSeconds;
  }

  #jump(from: number, to: number) {
    this.seekTo(to);
    if (Math.abs(to - from) < LEAST_UNDO_SECONDS) return;
    this.#show({ undoSeconds: from });
    this.#after('undo', UNDO_MS, () => this.#show({ undoSeconds: null }));
  }

  /** Places in one film mean nothing in the next. */
  #noticeSource() {
    const { source } = this.page.engine.state;
    if (source === this.#source) return;
    this.#source = source;
    this.#scrub?.release();
    this.#scrub = null;
    this.#show({ undoSeconds: null, aimSeconds: null, tapJump: null });
  }

  #noticePosition(position: number) {
    const { aimSeconds } = this.#view;
    if (aimSeconds === null || Math.abs(position - aimSeconds) > ARRIVED_SECONDS) return;
    this.#stop('aim');
    this.#show({ aimSeconds: null });
  }

  #hideLater() {
    this.#after('hide', HIDE_MS, () => this.#holds === 0 && this.hideControls());
  }

  #hideZapPanel(afterMs: number) {
    this.#after('zap', afterMs, () => {
      const { zap } = this.#view;
      this.#show({ zap: zap && { ...zap, isShown: false } });
      this.#after('zap', ZAP_FADE_MS, () => this.#show({ zap: null }));
    });
  }

  /** One timer for each purpose. */
  #after(purpose: string, milliseconds: number, act: () => void) {
    this.#stop(purpose);
    this.#timers.set(purpose, this.page.after(milliseconds, act));
  }
  #stop(purpose: string) {
    this.#timers.get(purpose)?.();
  }

  #show(change: Partial<ControlsView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
