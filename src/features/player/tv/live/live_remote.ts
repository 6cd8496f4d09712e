import { ChangeNotifier } from '#core/change_notifier.ts';
import { isLowTierTv } from '#core/device_facts.ts';
import type { CatchUpEntry } from '#features/catalogue';
import { directionOf, isBackKey, isOkKey } from '#kit/focus/remote_keys.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerControlsHandle } from '../../page/controls_link.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import type { AspectMode } from '../../page/player_view.ts';
import { PurposeTimers } from '../../page/purpose_timers.ts';
import { togglesPlayback } from '../../page/tv_player_keys.ts';
import { cycleSubtitleTrack } from '../../tracks/cycle_subtitle.ts';

export type LiveMenu =
  | { readonly kind: 'tracks' | 'aspect' | 'sleep' }
  | { readonly kind: 'quality'; readonly channel: LiveChannel };

/** The state of the television's live controls. Playback state is in the page's view. */
export interface LiveRemoteView {
  readonly isShown: boolean;
  /** Incremented whenever the focus should move to the button row. */
  readonly calls: number;
  readonly menu: LiveMenu | null;
  readonly isReplayPanelOpen: boolean;
  /** The channel whose list of replays was found to be empty. */
  readonly withoutReplays: number | null;
  /** The channel that was zapped to while the controls were hidden. */
  readonly banner: LiveChannel | null;
  /** A message that is shown briefly. */
  readonly message: string | null;
}

const HIDE_MS = 5000;
const HIDE_ON_LOW_TIER_MS = 10_000;
const BANNER_MS = 2000;
const MESSAGE_MS = 1000;
const ZAP_REST_MS = 150;
const GUIDE_REST_MS = 250;
const BACK_QUIET_MS = 350;
const OK_QUIET_MS = 350;

/** The logic of the television's live controls: what each key does and which panel is open. */
export class LiveRemote extends ChangeNotifier implements PlayerControlsHandle {
  readonly page: PlayerScreenState;
  /** True on slow devices, which show fewer details and do not prefetch. */
  readonly isCompact: boolean;
  #view: LiveRemoteView = {
    isShown: true,
    calls: 0,
    menu: null,
    isReplayPanelOpen: false,
    withoutReplays: null,
    banner: null,
    message: null,
  };
  #lastBackMs = Number.NEGATIVE_INFINITY;
  #calledMs = Number.NEGATIVE_INFINITY;
  #playing: LiveChannel | null;
  #wasBehindLive = false;
  #hadFailed = false;
  readonly #timers: PurposeTimers;

  constructor(page: PlayerScreenState) {
    super();
    this.page = page;
    this.#timers = new PurposeTimers(page);
    this.isCompact = isLowTierTv(page.services.device);
    this.#playing = page.view.channel;
  }

  get view() {
    return this.#view;
  }
  /** The list that the viewer zaps through. */
  get channels() {
    const { zapChannels, channel } = this.page.view;
    return zapChannels.length > 0 || !channel ? zapChannels : [channel];
  }
  /** Returns the channel's index in the list, or -1. */
  positionOf(channel: LiveChannel | null) {
    return this.channels.findIndex(({ streamId }) => streamId === channel?.streamId);
  }

  /** Connects the controls to the page. Returns a function that disconnects them. */
  attach() {
    const { page } = this;
    page.controls = this;
    const unsubscribe = page.subscribe(() => this.#noticePage());
    this.showControls();
    this.requestGuideNear(page.view.channel);
    return () => {
      if (page.controls === this) page.controls = null;
      unsubscribe();
      this.#timers.stopAll();
    };
  }

  /** Shows the controls and focuses the button row. */
  showControls() {
    this.#timers.stop('banner');
    this.#calledMs = performance.now();
    this.#show({ isShown: true, calls: this.#view.calls + 1, banner: null });
    this.stay();
  }
  hideControls() {
    this.#show({ isShown: false });
  }
  /** Restarts the timer that hides the controls. */
  stay() {
    this.#timers.after('hide', this.isCompact ? HIDE_ON_LOW_TIER_MS : HIDE_MS, () => {
      const { errorMessage, isLoading, isVideoReady } = this.page.view;
      // The controls stay up while a channel loads, so the viewer can see which one it is.
      if (errorMessage !== null || isLoading || !isVideoReady) this.stay();
      else this.hideControls();
    });
  }

  /**
   * Detects the second press of a double OK, which should not activate a button
   * that the first press revealed.
   */
  isHasty({ key }: Pick<KeyboardEvent, 'key'>) {
    if (isOkKey(key)) return performance.now() - this.#calledMs < OK_QUIET_MS;
    this.#calledMs = Number.NEGATIVE_INFINITY;
    return false;
  }

  /** Returns false if Back should leave the player. */
  handleBack() {
    const now = performance.now();
    if (now - this.#lastBackMs < BACK_QUIET_MS) return true;
    this.#lastBackMs = now;
    if (this.page.view.hasStalled) return false;
    if (this.#closePanel()) return true;
    if (this.#view.isShown) return false;
    this.showControls();
    return true;
  }

  /** Receives the keys that the focused element did not handle. */
  handleKey({ key }: Pick<KeyboardEvent, 'key'>) {
    // The stall panel is on top and has its own buttons.
    if (isBackKey(key) || this.page.view.hasStalled) return false;
    const { isShown } = this.#view;
    if (key === 'Info' || key === 'ContextMenu') {
      if (this.#closePanel()) return true;
      if (isShown) this.hideControls();
      else {
        this.#show({ isShown: true, banner: null });
        this.stay();
      }
      return true;
    }
    if (this.#isPanelOpen) return false;
    if (key === 'MediaTrackNext') {
      const label = cycleSubtitleTrack(this.page);
      if (label) this.flash(label);
      this.stay();
      return true;
    }
    if (togglesPlayback(this.page, key)) {
      this.togglePlayPause();
      if (!isShown) this.showControls();
      return true;
    }
    const isArrow = directionOf(key) !== null;
    if (isShown) {
      if (isArrow) this.stay();
      return false;
    }
    if (!isArrow && !isOkKey(key)) return false;
    this.showControls();
    return true;
  }

  /** Switches to the next or previous channel, without wrapping around. */
  zap(step: 1 | -1) {
    this.stay();
    const channel = this.channels[this.positionOf(this.page.view.channel) + step];
    if (channel) this.zapTo(channel);
  }
  zapTo(channel: LiveChannel) {
    const { view } = this.page;
    this.stay();
    if (channel.streamId === view.channel?.streamId && !view.replay) {
      if (view.errorMessage !== null) this.page.retry();
      return;
    }
    const open = () => void this.page.parts.channels.switchChannel(channel);
    if (!this.isCompact) return open();
    this.#announce(channel);
    this.#timers.after('zap', ZAP_REST_MS, open);
  }

  retry() {
    this.stay();
    this.page.retry();
  }
  togglePlayPause() {
    this.stay();
    this.page.parts.liveEdge.togglePlayPause();
  }
  goLive() {
    this.stay();
    this.page.goLive();
  }
  toggleFavourite() {
    this.stay();
    const { channel } = this.page.view;
    if (channel) void this.page.services.liveTv.toggleLiveFavourite(channel);
  }

  openMenu(menu: LiveMenu) {
    this.#timers.stop('hide');
    this.#show({ isShown: false, menu });
  }
  closeMenu() {
    this.#show({ menu: null });
    this.showControls();
  }
  setAspectMode(mode: AspectMode) {
    this.page.parts.zoom.setAspectMode(mode);
    this.closeMenu();
  }
  /** A null version means automatic quality. */
  chooseQuality(version: ChannelVersion | null) {
    void this.page.parts.channels.chooseQuality(version);
    this.closeMenu();
  }

  openReplayPanel() {
    this.#timers.stop('hide');
    this.#show({ isShown: false, isReplayPanelOpen: true });
  }
  noteWithoutReplays(streamId: number) {
    this.#show({ withoutReplays: streamId });
  }
  closeReplayPanel() {
    this.#show({ isReplayPanelOpen: false });
    this.showControls();
  }
  async playReplay(entry: CatchUpEntry) {
    const { parts, services } = this.page;
    const outcome = await parts.channels.playReplay(entry);
    if (outcome === 'playing') this.closeReplayPanel();
    else if (outcome === 'missing')
      this.flash(services.texts.t('playerControls.cannotLoad', { title: entry.title }));
  }

  /** Shows a message briefly. */
  flash(message: string) {
    this.#show({ message });
    this.#timers.after('message', MESSAGE_MS, () => this.#show({ message: null }));
  }

  /** Loads the guide for a channel and its neighbours once the viewer pauses on it. */
  requestGuideNear(channel: LiveChannel | null) {
    const at = this.positionOf(channel);
    if (this.isCompact || !channel) return;
    const near = at < 0 ? [channel] : this.channels.slice(Math.max(0, at - 1), at + 2);
    this.#timers.after('guide', GUIDE_REST_MS, () => {
      void this.page.services.liveTv.requestEpg(near.map(({ streamId }) => streamId));
    });
  }

  get #isPanelOpen() {
    return this.#view.menu !== null || this.#view.isReplayPanelOpen;
  }
  #closePanel() {
    if (this.#view.menu) this.closeMenu();
    else if (this.#view.isReplayPanelOpen) this.closeReplayPanel();
    else return false;
    return true;
  }

  /** Keeps the controls in step when something else switches the channel. */
  #noticePage() {
    const { channel, isBehindLive, errorMessage } = this.page.view;
    const isOther = channel?.streamId !== this.#playing?.streamId;
    const hasFallenBehind = isBehindLive && !this.#wasBehindLive;
    const hasJustFailed = errorMessage !== null && !this.#hadFailed;
    this.#playing = channel;
    this.#wasBehindLive = isBehindLive;
    this.#hadFailed = errorMessage !== null;
    if (isOther) {
      if (channel) this.#announce(channel);
      this.requestGuideNear(channel);
    }
    // The controls offer what helps: going live, or trying again.
    if ((hasFallenBehind || hasJustFailed) && !this.#isPanelOpen) this.showControls();
  }

  #announce(channel: LiveChannel) {
    if (this.#view.isShown || this.#isPanelOpen) return;
    this.#show({ banner: channel });
    this.#timers.after('banner', BANNER_MS, () => this.#show({ banner: null }));
  }

  #show(change: Partial<LiveRemoteView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
