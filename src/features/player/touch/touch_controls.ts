import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import type { ControlsLink } from '../page/controls_link.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';
import { FilmJumps } from './film_jumps.ts';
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
  readonly zap: { readonly channel: LiveChannel; readonly isShown: boolean } | null;
  /** One of the panels of live television that need the room of the other buttons. */
  readonly isPanelOpen: boolean;
}

const HIDE_MS = 4000;
const ZAP_PANEL_MS = 1500;
const ZAP_PANEL_AFTER_TOUCH_MS = 2000;
export const ZAP_FADE_MS = 300;

/** The touch controls without their drawing: when they come and go, and what the fingers do to the film. */
export class TouchControls extends ChangeNotifier implements TouchActions, ControlsLink {
  readonly page: PlayerScreenState;
  readonly jumps: FilmJumps;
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
  #speedBefore = 1;
  readonly #timers: PurposeTimers;

  constructor(page: PlayerScreenState) {
    super();
    this.page = page;
    this.jumps = new FilmJumps(page, this);
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }

  /** While they are on the screen. The answer takes them off it. */
  attach() {
    const { page } = this;
    page.controls = this;
    const stopHearing = page.subscribe(() => page.view.errorMessage !== null && this.endBoost());
    const leaveFilm = this.jumps.attach();
    this.showControls();
    return () => {
      if (page.controls === this) page.controls = null;
      stopHearing();
      leaveFilm();
      this.endBoost();
      this.#timers.stopAll();
    };
  }

  showControls() {
    this.#show({ isShown: true });
    this.#hideLater();
  }
  hideControls() {
    this.#timers.stop('hide');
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
      isLive: launch.isLive,
      isLocked: this.#view.isLocked,
      isZoomed: parts.zoom.isZoomed,
      areControlsShown: this.#view.isShown,
      hasError: view.errorMessage !== null,
      width: size.width,
      height: size.height,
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

  seekByTaps: TouchActions['seekByTaps'] = (side) => this.jumps.byTaps(side);

  #hideLater() {
    this.#timers.after('hide', HIDE_MS, () => this.#holds === 0 && this.hideControls());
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
