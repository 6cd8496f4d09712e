import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { PlaylistStore } from '#features/playlists';
import type { KitServices } from '#kit/kit_services.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { ProviderHealth } from '#provider/provider_health.ts';
import type { StreamLocator } from '#provider/streams/stream_locator.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import type { NativePlayerBridge, PlayerOpening } from '../native_player_bridge.tsx';
import { ChannelAttempts } from './channel_attempts.ts';
import { showLiveVersionPicker } from './live_version_picker.tsx';
import type { FailedStreams } from './quality/failed_streams.ts';
import type { LiveQuality } from './quality/live_quality.ts';
import type { ReplayRequest } from './replay_request.ts';

export interface LiveTunerServices extends KitServices {
  readonly texts: {
    t(key: 'playerControls.cannotLoad' | 'playerStall.cause.forbidden', values: { title: string }): string;
  };
  readonly nativePlayer: Pick<NativePlayerBridge, 'beginOpening' | 'launchLive'>;
  readonly liveTv: LiveTvStore;
  readonly liveQuality: LiveQuality;
  readonly failedStreams: FailedStreams;
  readonly streamLocator: Pick<StreamLocator, 'find'>;
  readonly playlists: Pick<PlaylistStore, 'activePlaylist'>;
  readonly providerHealth: Pick<ProviderHealth, 'blocked'>;
  readonly featureUsage: Pick<FeatureUsageTracker, 'markFeatureUsed'>;
}
export interface TuneOptions {
  /** The list to zap through. Defaults to the channels of the selected category. */
  readonly channels?: readonly LiveChannel[];
  /** See `ChannelLaunch`. */
  readonly isStandIn?: boolean;
  /** Set when one of the channel's streams has already been chosen. */
  readonly streamId?: number;
  /** False takes the viewer's preferred quality without the picker, even when they want to be asked. */
  readonly mayAsk?: boolean;
  /** Plays a past programme instead of the live broadcast. The promise gives null when there is none. */
  readonly replay?: ReplayRequest | Promise<ReplayRequest | null> | undefined;
  /** Called when the player has closed, with the channel that was watched last. */
  readonly onClosed?: (last: LiveChannel) => void;
}
/** 'unavailable': there is nothing to play. */
export type LiveTuneOutcome = 'busy' | 'cancelled' | 'opened' | 'unavailable';

interface Running {
  readonly channel: LiveChannel;
  readonly opening: PlayerOpening;
}

/**
 * Opens channels from anywhere in the application, one at a time, so that an impatient second press is
 * ignored. Tells the viewer when a channel cannot be opened, and why.
 */
export class LiveTuner extends ChangeNotifier {
  #running: Running | null = null;
  #isChoosing = false;

  constructor(private readonly services: LiveTunerServices) {
    super();
  }

  /** The channel that is being opened. */
  get opening() {
    return this.#running?.channel ?? null;
  }
  /** True while the quality picker is open and nothing is loading yet. */
  get isChoosing() {
    return this.#isChoosing;
  }

  /** For links and buttons outside the channel lists. */
  tune(channel: LiveChannel, options: TuneOptions = {}) {
    return this.#whileOpening(channel, (opening) =>
      this.#open(channel, { channels: this.services.liveTv.visibleChannels(), ...options }, opening),
    );
  }

  /**
   * Like `tune` for a channel that has to be looked up first. Other presses are
   * ignored during the lookup too.
   */
  tuneAfterLookup(standIn: LiveChannel, lookUp: () => Promise<[LiveChannel, TuneOptions] | null>) {
    return this.#whileOpening(standIn, async (opening) => {
      const found = await lookUp();
      return found && opening.isWanted ? this.#open(...found, opening) : 'cancelled';
    });
  }

  async #whileOpening(
    channel: LiveChannel,
    open: (opening: PlayerOpening) => Promise<LiveTuneOutcome>,
  ): Promise<LiveTuneOutcome> {
    if (this.#running?.opening.isWanted) return 'busy';
    const opening = this.services.nativePlayer.beginOpening();
    const running = { channel, opening };
    const end = () => this.#running === running && this.#show(null);
    this.#show(running);
    opening.signal.addEventListener('abort', end);
    try {
      const outcome = await open(opening);
      if (outcome === 'unavailable') this.#explainFailure(channel);
      return outcome;
    } catch (error) {
      ignoreExpectedFailure(error);
      if (!opening.isWanted) return 'cancelled';
      this.#explainFailure(channel);
      return 'unavailable';
    } finally {
      end();
    }
  }

  /** For the channel lists. */
  playLiveChannel(channel: LiveChannel, options: TuneOptions = {}) {
    const { featureUsage } = this.services;
    featureUsage.markFeatureUsed('liveGrouped');
    if (options.replay !== undefined) featureUsage.markFeatureUsed('replay');
    return this.tune(channel, { channels: this.#selectedChannels(), ...options });
  }

  async #open(
    channel: LiveChannel,
    { channels = [], isStandIn, streamId, mayAsk = true, replay: wanted, onClosed }: TuneOptions,
    opening: PlayerOpening,
  ): Promise<LiveTuneOutcome> {
    const tapTime = Date.now();
    const chosenId = streamId ?? (await this.#chooseLiveVersion(channel, mayAsk, opening));
    if (chosenId === null) return 'cancelled';
    const replay = await wanted;
    if (replay === null) return opening.isWanted ? 'unavailable' : 'cancelled';
    const attempts = new ChannelAttempts(channel, this.services.failedStreams);
    attempts.begin(chosenId);
    const streamUrl = replay
      ? await this.#find(replay.streamId ?? channel.streamId, replay)
      : await this.#findFirst(attempts, opening);
    if (!opening.isWanted) return 'cancelled';
    if (!streamUrl) return 'unavailable';
    const closed = this.services.nativePlayer.launchLive({
      kind: 'channel',
      streamUrl,
      title: channelDisplayName(channel),
      posterUrl: channel.logo,
      liveChannel: channel,
      liveStreamId: attempts.current ?? chosenId,
      attempts,
      replay,
      tapTime,
      zapChannels: withChannel(channels, channel),
      isStandIn,
    });
    void closed.then((last) => last && onClosed?.(last));
    return 'opened';
  }

  #find(streamId: number, replay?: ReplayRequest) {
    const playlistId = this.services.playlists.activePlaylist?.id ?? '';
    const item = { playlistId, id: String(streamId) };
    return this.services.streamLocator.find({ kind: 'live', replay, item });
  }

  /** Portals make no links for dead channels. Then the next stream has its turn. */
  async #findFirst(attempts: ChannelAttempts, opening: PlayerOpening) {
    for (let streamId = attempts.current; streamId !== null; streamId = attempts.fail()) {
      attempts.begin(streamId);
      const address = await this.#find(streamId);
      if (address || !opening.isWanted) return address;
    }
    return null;
  }

  /** Returns null when the viewer dismisses the quality picker. */
  async #chooseLiveVersion(channel: LiveChannel, mayAsk: boolean, opening: PlayerOpening) {
    const { liveQuality } = this.services;
    const proposed = await liveQuality.pickLiveVersion(channel);
    if (!opening.isWanted) return null;
    if (!mayAsk || !liveQuality.asksFor(channel)) return proposed;
    const autoLabel = channel.versions.find(({ streamId }) => streamId === proposed)?.quality;
    this.#showChoosing(true);
    const choice = await showLiveVersionPicker(this.services, { channel, autoLabel });
    this.#showChoosing(false);
    if (!choice) return null;
    if (choice === 'automatic') {
      liveQuality.resetLiveVersion(channel);
      return proposed;
    }
    liveQuality.rememberLiveVersion(channel, choice.quality);
    return choice.streamId;
  }

  #explainFailure(channel: LiveChannel) {
    const { texts, providerHealth } = this.services;
    const reason = providerHealth.blocked ? 'playerStall.cause.forbidden' : 'playerControls.cannotLoad';
    showErrorToast(this.services, texts.t(reason, { title: channelDisplayName(channel) }));
  }

  #selectedChannels() {
    return this.services.liveTv.channelsForSelectedCategory();
  }

  #showChoosing(isChoosing: boolean) {
    this.#isChoosing = isChoosing;
    this.notifyListeners();
  }

  #show(running: Running | null) {
    this.#running = running;
    this.notifyListeners();
  }
}

/** A hidden channel is in no list, but its viewer can zap on from it. */
export const withChannel = (channels: readonly LiveChannel[], channel: LiveChannel) =>
  channels.some(({ streamId }) => streamId === channel.streamId) ? channels : [channel, ...channels];
