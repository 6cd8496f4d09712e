import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerControlsHandle } from '../page/controls_link.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';
import { XRayPause } from '../xray/xray_pause.ts';
import { FilmJumps } from './film_jumps.ts';
import type { TouchActions, TouchSituation } from './touch_gestures.ts';

/** The state of the touch controls that is not part of the page's view. */
export interface ControlsView {
  readonly isShown: boolean;
  /** Only the unlock button responds to touches. */
  readonly isLocked: boolean;
  /** Counts the attempts to use the locked screen. Each one lights up the unlock button. */
  readonly lockedTouches: number;
  /** Runs at double speed for as long as the finger stays. */
  readonly isBoosted: boolean;
  /** 0 to 1, while it is being changed. */
  readonly volume: number | null;
  readonly zap: { readonly channel: LiveChannel; readonly isShown: boolean } | null;
  /** A live panel is open, so the buttons in the middle are hidden. */
  readonly isPanelOpen: boolean;
}

const HIDE_MS = 4000;
const ZAP_PANEL_MS = 1500;
const ZAP_PANEL_AFTER_TOUCH_MS = 2000;
const ZAP_PANEL_AFTER_MOUSE_MS = 4000;
export const ZAP_FADE_MS = 300;

/** The state of the touch controls: when they show and hide, and what gestures do. */
export class TouchControls extends ChangeNotifier implements TouchActions, PlayerControlsHandle {
  readonly page: PlayerScreenState;
  readonly jumps: FilmJumps;
  readonly xray: XRayPause;
  #view: ControlsView = {
    isShown: true,
    isLocked: false,
    lockedTouches: 0,
    isBoosted: false,
    isPanelOpen: false,
    volume: null,
    zap: null,
  };
  #holds = 0;
  #isZapHeld = false;
  #awaitsPlay = false;
  #speedBefore = 1;
  readonly #timers: PurposeTimers;

  constructor(page: PlayerScreenState) {
    super();
    this.page = page;
    this.jumps = new FilmJumps(page, this);
    this.xray = new XRayPause(this);
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }

  /** Call when the controls mount. Returns a function that detaches them. */
  attach() {
    const { page } = this;
    page.controls = this;
    let wasWaiting = false;
    const stopListening = page.subscribe(() => {
      const { errorMessage, isLoading, hasStalled } = page.view;
      if (errorMessage !== null) this.endBoost();
      // The panel would cover the message and its buttons.
      if (errorMessage !== null || hasStalled) this.#dropZapPanel();
      // The viewer gets the full time to use the controls once an opening or an error has ended.
      const isWaiting = !page.isLive && (isLoading || errorMessage !== null);
      const hasEnded = wasWaiting && !isWaiting;
      wasWaiting = isWaiting;
      if (hasEnded) this.nudge();
    });
    const stopAwaiting = page.listen(page.engine.playing, (isPlaying) => {
      if (!isPlaying || !this.#awaitsPlay) return;
      this.#awaitsPlay = false;
      this.nudge();
    });
    const detachXRay = this.xray.attach();
    this.showControls();
    return () => {
      if (page.controls === this) page.controls = null;
      stopListening();
      stopAwaiting();
      this.jumps.detach();
      detachXRay();
      this.endBoost();
      this.#timers.stopAll();
    };
  }

  showControls() {
    this.#show({ isShown: true });
    this.#hideLater();
  }
  awaitPlay() {
    this.#awaitsPlay = true;
    this.showControls();
  }
  hideControls() {
    this.#awaitsPlay = false;
    this.#timers.stop('hide');
    this.#show({ isShown: false });
  }
  toggleControls() {
    if (this.#view.isLocked || this.xray.closeXRayIfOpen()) return;
    if (this.#view.isShown) this.hideControls();
    else this.showControls();
  }
  /** Restarts the hide timer if the controls are visible. */
  nudge() {
    if (this.#view.isShown) this.#hideLater();
  }
  /** Keeps the controls visible until the returned function is called. */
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
  /** Like `hold`, and also hides the buttons in the middle. */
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
  openXRay() {
    if (!this.xray.isOpen) this.xray.toggleXRay();
  }
  /** Back does not leave a locked player. */
  handleBack() {
    if (this.xray.closeXRayIfOpen()) return true;
    if (this.#view.isLocked) this.touchLocked();
    return this.#view.isLocked;
  }
  touchLocked() {
    this.#show({ lockedTouches: this.#view.lockedTouches + 1 });
  }

  /** Describes the current state to `TouchGestures`. */
  situation(size: { width: number; height: number }): TouchSituation {
    const { isLive, view, parts } = this.page;
    return {
      isLive,
      isLocked: this.#view.isLocked,
      isZoomed: parts.zoom.isZoomed,
      areControlsShown: this.#view.isShown,
      hasError: view.errorMessage !== null || view.hasStalled,
      isXRayOpen: view.isXRayOpen,
      width: size.width,
      height: size.height,
    };
  }

  /** Steps through the launch's channel list, wrapping around at its ends. */
  zap(step: 1 | -1) {
    const channel = this.#isZapHeld ? null : this.#neighbour(step);
    if (channel) this.zapTo(channel);
  }
  /**
   * Like `zap`, for the buttons. The controls stay and name the new channel. The panel would lie over the
   * buttons, and take the next click at the same place.
   */
  stepByButton(step: 1 | -1) {
    const channel = this.#neighbour(step);
    if (!channel) return;
    void this.page.parts.channels.switchChannel(channel);
    this.showControls();
  }
  zapTo(channel: LiveChannel) {
    void this.page.parts.channels.switchChannel(channel);
    if (!this.#view.zap?.isShown) this.hideControls();
    this.#show({ zap: { channel, isShown: true } });
    if (this.#isZapHeld) this.#timers.stop('zap');
    else this.#hideZapPanel(ZAP_PANEL_MS);
  }
  /** A finger is on the panel. */
  holdZapPanel() {
    this.#isZapHeld = true;
    this.#timers.stop('zap');
  }
  releaseZapPanel() {
    if (!this.#isZapHeld) return;
    this.#isZapHeld = false;
    this.#hideZapPanel(ZAP_PANEL_AFTER_TOUCH_MS);
  }
  /**
   * The mouse moves on the panel. One that rests there does not keep it, because the
   * panel may have come to it.
   */
  nudgeZapPanel() {
    if (this.#view.zap?.isShown && !this.#isZapHeld) this.#hideZapPanel(ZAP_PANEL_AFTER_MOUSE_MS);
  }

  changeVolume(by: number) {
    const volume = Math.min(1, Math.max(0, this.page.view.volume + by));
    this.page.parts.sound.setVolume(volume);
    this.#show({ volume });
  }
  endVolumeChange() {
    this.page.parts.sound.keepVolume();
    this.#show({ volume: null });
  }

  beginBoost() {
    if (this.page.isLive) return;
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

  seekByTaps: TouchActions['seekByTaps'] = (side) => this.jumps.byTaps(side);

  #hideLater() {
    this.#timers.after('hide', HIDE_MS, () => {
      if (this.#holds === 0 && !this.#awaitsPlay) this.hideControls();
    });
  }

  #neighbour(step: 1 | -1) {
    const { zapChannels: channels, channel } = this.page.view;
    const index = channels.findIndex(({ streamId }) => streamId === channel?.streamId);
    return index < 0 || channels.length < 2 ? null : channels.at((index + step) % channels.length)!;
  }

  #dropZapPanel() {
    this.#isZapHeld = false;
    this.#timers.stop('zap');
    if (this.#view.zap) this.#show({ zap: null });
  }

  #hideZapPanel(afterMs: number) {
    this.#timers.after('zap', afterMs, () => {
      const { zap } = this.#view;
      this.#show({ zap: zap && { ...zap, isShown: false } });
      this.#timers.after('zap', ZAP_FADE_MS, () => this.#show({ zap: null }));
    });
  }

  #show(change: Partial<ControlsView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
