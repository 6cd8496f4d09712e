import { ChangeNotifier } from '#core/change_notifier.ts';
import { directionOf, isTvActivateKey } from '#kit/focus/remote_keys.ts';
import type { PlayerControlsHandle } from '../../page/controls_link.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { PurposeTimers } from '../../page/purpose_timers.ts';
import { skipPromptOwnsKeys, togglesPlayback, upNextOwnsKeys } from '../../page/tv_player_keys.ts';
import { cycleSubtitleTrack } from '../../tracks/cycle_subtitle.ts';
import { SPEEDS, speedLabel } from '../../tracks/track_choices.ts';
import { type SeekDirection, VodSeeking } from './vod_seeking.ts';

export type TvVodPickerKind = 'tracks' | 'quality' | 'sleep' | 'onlineSubs';
export type TvVodPanel = TvVodPickerKind | 'episodes' | 'xray' | 'avSync';

export interface VodRemoteView {
  readonly isShown: boolean;
  readonly panel: TvVodPanel | null;
  /** The cast list that opens by itself on a pause. It takes no focus and can stand beside the bar. */
  readonly isCastStripOpen: boolean;
  readonly message: string | null;
}

type Key = Pick<KeyboardEvent, 'key' | 'repeat'>;

const HIDE_MS = 5000;
const MESSAGE_MS = 1000;
const BACK_QUIET_MS = 350;
const REPEAT_MS = 140;
const CAST_STRIP_MS = 120;
export const ARROW_DIRECTIONS: Partial<Record<string, SeekDirection>> = { ArrowLeft: -1, ArrowRight: 1 };
export const FAST_DIRECTIONS: Partial<Record<string, SeekDirection>> = {
  MediaRewind: -1,
  MediaSkipBackward: -1,
  MediaFastForward: 1,
  MediaSkipForward: 1,
};

/** The logic of the television's film controls: what each key does and which panel is open. */
export class VodRemote extends ChangeNotifier implements PlayerControlsHandle {
  readonly seeking: VodSeeking;
  #view: VodRemoteView = { isShown: true, panel: null, isCastStripOpen: false, message: null };
  #lastBackMs = Number.NEGATIVE_INFINITY;
  #lastKeyMs = Number.NEGATIVE_INFINITY;
  #hasPlayed = false;
  #wasBlocked = false;
  #awaitsPlay = false;
  readonly #timers: PurposeTimers;

  constructor(readonly page: PlayerScreenState) {
    super();
    this.seeking = new VodSeeking(page);
    this.#timers = new PurposeTimers(page);
  }

  get view() {
    return this.#view;
  }

  /** Connects the controls to the page. Returns a function that disconnects them. */
  attach() {
    const { page, seeking } = this;
    page.controls = this;
    this.#hasPlayed = page.engine.state.isPlaying;
    // The key-up of a held arrow goes elsewhere when the window or the page loses the focus.
    const windowEvents = new AbortController();
    const { signal } = windowEvents;
    addEventListener('blur', () => seeking.releaseScrubHold({ tapSeeks: false }), { signal });
    addEventListener('keyup', (event) => this.handleKeyUp(event), { signal });
    const stops = [
      () => seeking.reset(),
      seeking.subscribe(() => this.#publish()),
      page.subscribe(() => this.#followPage()),
      page.listen(page.engine.playing, (isPlaying) => this.#followPlaying(isPlaying)),
    ];
    this.#followPage();
    this.#publish();
    this.#hideLater();
    return () => {
      if (page.controls === this) page.controls = null;
      windowEvents.abort();
      for (const stop of stops) stop();
      this.#timers.stopAll();
    };
  }

  /** Also closes any panel. */
  showControls() {
    this.seeking.cancelScrub();
    this.#show({ isShown: true, panel: null, isCastStripOpen: false });
    this.#hideLater();
  }

  awaitPlay() {
    this.#awaitsPlay = true;
    this.showControls();
  }

  onSkipped() {
    this.showControls();
  }

  /** Called for any use of the bar: closes the cast strip and restarts the hide timer. */
  stay() {
    this.closeCastStrip();
    this.#hideLater();
  }

  closeCastStrip() {
    if (this.#view.isCastStripOpen) this.#show({ isCastStripOpen: false });
  }

  openPanel(panel: TvVodPanel) {
    if (this.#isPageOverlayShown) return;
    this.seeking.cancelScrub();
    this.#show({ panel, isShown: false, isCastStripOpen: false });
    if (panel === 'xray') void this.page.services.featureUsage.markFeatureUsed('xray');
  }

  flash(message: string) {
    this.#show({ message });
    this.#timers.after('message', MESSAGE_MS, () => this.#show({ message: null }));
  }

  cycleSpeed() {
    const { engine } = this.page;
    const index = SPEEDS.indexOf(SPEEDS.includes(engine.state.speed) ? engine.state.speed : 1);
    const speed = SPEEDS[(index + 1) % SPEEDS.length]!;
    engine.setSpeed(speed);
    this.flash(speedLabel(speed));
  }

  toggleAspect() {
    const { view, parts, services } = this.page;
    const isFit = view.aspectMode === 'fit';
    parts.zoom.setAspectMode(isFit ? 'cover' : 'fit');
    this.flash(services.texts.t(isFit ? 'playerControls.aspectCover' : 'playerControls.aspectFit'));
  }

  /** True for a key repeat that follows the last accepted key too closely. */
  isThrottled({ repeat }: Key) {
    const now = performance.now();
    if (repeat && now - this.#lastKeyMs < REPEAT_MS) return true;
    this.#lastKeyMs = now;
    return false;
  }

  /** Returns false if Back should leave the player. */
  handleBack() {
    const now = performance.now();
    if (now - this.#lastBackMs < BACK_QUIET_MS) return true;
    this.#lastBackMs = now;
    const { panel, isCastStripOpen, isShown } = this.#view;
    if (panel) this.showControls();
    else if (this.seeking.handleBack()) this.#hideLater();
    else if (isCastStripOpen) this.closeCastStrip();
    else if (isShown) return false;
    else this.showControls();
    return true;
  }

  /** Receives the keys that the focused element did not handle. */
  handleKey(event: Key) {
    const { key, repeat } = event;
    const { isShown, panel, isCastStripOpen } = this.#view;
    const isArrow = directionOf(key) !== null;
    const isOk = isTvActivateKey(key);
    if (this.seeking.view.scrub && (isArrow || isOk)) return true;
    const fastDirection = FAST_DIRECTIONS[key];
    if (fastDirection && !panel) {
      const seconds = fastDirection * (isShown || repeat ? 30 : 10);
      if (!this.isThrottled(event)) this.seeking.seekRelative(seconds, { isHeld: repeat });
      this.#hideLater();
      return true;
    }
    // The remaining keys toggle something, so holding one acts only once.
    if (repeat) return isArrow || isOk;
    const isToggle = togglesPlayback(this.page, key);

    if (key === 'Info' || key === 'ContextMenu') {
      this.#awaitsPlay = false;
      if (isShown && !isCastStripOpen) this.#show({ isShown: false });
      else this.showControls();
    } else if (panel) {
      if (panel !== 'xray' || !isToggle) return isArrow;
      this.page.engine.togglePlay();
    } else if (isCastStripOpen && (isOk || isToggle)) this.page.engine.togglePlay();
    else if (isToggle || (isOk && isShown)) {
      this.page.engine.togglePlay();
      this.showControls();
    } else if (key === 'MediaTrackNext' && !isCastStripOpen) {
      const label = cycleSubtitleTrack(this.page);
      if (label) this.flash(label);
      this.#hideLater();
    } else if (!isArrow && !isOk) return false;
    else if (isShown) this.stay();
    else if (ARROW_DIRECTIONS[key]) this.seeking.startScrubHold(ARROW_DIRECTIONS[key]);
    else this.showControls();
    return true;
  }

  handleKeyUp({ key }: Pick<Key, 'key'>) {
    return key in ARROW_DIRECTIONS && this.seeking.releaseScrubHold();
  }

  /** A stream is opening or has failed, so the bar stays and nothing else may be open. */
  get #isBlocked() {
    const { isLoading, errorMessage, intro, nextSeason } = this.page.view;
    return isLoading || errorMessage !== null || intro !== null || nextSeason !== null;
  }

  get #isPageOverlayShown() {
    return this.page.view.intro !== null || upNextOwnsKeys(this.page) || skipPromptOwnsKeys(this.page);
  }

  #followPage() {
    const isBlocked = this.#isBlocked;
    if (isBlocked === this.#wasBlocked) return;
    this.#wasBlocked = isBlocked;
    if (!isBlocked) {
      // A stream that replaces a playing one may start before its cover is gone, and no other event follows.
      this.#hasPlayed ||= this.page.engine.state.isPlaying;
      return this.#hideLater();
    }
    this.#hasPlayed = false;
    this.seeking.reset();
    this.#show({ panel: null, isCastStripOpen: false });
  }

  #followPlaying(isPlaying: boolean) {
    this.#timers.stop('castStrip');
    if (isPlaying) {
      this.#awaitsPlay = false;
      this.#hasPlayed = true;
      this.closeCastStrip();
      if (this.#view.panel === 'xray') this.#show({ panel: null });
    } else if (this.#hasPlayed) this.#timers.after('castStrip', CAST_STRIP_MS, () => this.#openCastStrip());
  }

  #openCastStrip() {
    const { engine, view } = this.page;
    const { isBuffering, isCompleted } = engine.state;
    if (isBuffering || isCompleted || this.page.parts.seek.isPausing || this.#view.panel) return;
    if (view.xrayData?.cast.length && !this.#isBlocked && !this.#isPageOverlayShown)
      this.#show({ isCastStripOpen: true });
  }

  #hideLater() {
    this.#timers.after('hide', HIDE_MS, () => {
      if (this.#isBlocked || this.#awaitsPlay) this.#hideLater();
      else this.#show({ isShown: false });
    });
  }

  /** While the controls show anything, the skip button and the up-next card leave the keys to them. */
  #publish() {
    const { isShown, panel, isCastStripOpen } = this.#view;
    const { scrub, isFlashing } = this.seeking.view;
    const isSidePanelOpen = panel !== null || isCastStripOpen;
    const areTvControlsShown = isShown || scrub !== null || isFlashing;
    const { view } = this.page;
    if (isSidePanelOpen !== view.isSidePanelOpen || areTvControlsShown !== view.areTvControlsShown)
      this.page.show({ isSidePanelOpen, areTvControlsShown });
  }

  #show(change: Partial<VodRemoteView>) {
    this.#view = { ...this.#view, ...change };
    this.#publish();
    this.notifyListeners();
  }
}
