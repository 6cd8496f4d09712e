import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { favouriteKey, favouriteKeys } from '#text/channels/stored_key.ts';
import { liveQualityRank } from '#text/channels/stream_quality.ts';
import { qualityTier } from '#text/version_menu.ts';
import type { NetworkCost } from '../../stream/network_cost.ts';
import type { FailedStreams } from './failed_streams.ts';
import type { QualityCeiling } from './quality_ceiling.ts';

const MODES = ['auto', 'manual', 'ask'] as const;
/** Whether the quality is picked automatically, remembered from the viewer's choice, or asked for first. */
export type QualityMode = (typeof MODES)[number];

export interface LiveQualityOptions {
  preferences: Preferences;
  network: Pick<NetworkCost, 'measure'>;
  ceiling: Pick<QualityCeiling, 'tier'>;
  failedStreams: FailedStreams;
  /** Returns the profile id, else the user id; null while nobody is signed in. */
  scopeId: () => string | null;
}

const CHOICE = 'live_quality_channel_';
/** Stored instead of a quality, so that the viewer is not asked about this channel again. */
const AUTOMATIC = 'auto';

/** Decides which of a channel's streams plays. */
export class LiveQuality extends ChangeNotifier {
  constructor(private readonly options: LiveQualityOptions) {
    super();
  }

  loadLiveQualityMode(): QualityMode {
    const stored = this.#load('live_quality_mode');
    return MODES.find((mode) => mode === stored) ?? 'auto';
  }
  saveLiveQualityMode(mode: QualityMode) {
    this.#store('live_quality_mode', mode);
    this.notifyListeners();
  }

  /** A quality, "auto", or null while the viewer has not chosen. */
  loadLiveVersionChoice(channel: LiveChannel) {
    for (const key of favouriteKeys(channel)) {
      const choice = this.#load(CHOICE + key);
      if (choice) return choice;
    }
    return null;
  }

  /** Whether the viewer has to pick a quality before this channel opens. */
  asksFor(channel: LiveChannel) {
    return (
      channel.versions.length > 1 &&
      this.loadLiveQualityMode() === 'ask' &&
      this.loadLiveVersionChoice(channel) === null
    );
  }

  /** Stores the viewer's pick, and leaves the automatic mode so that it takes effect. */
  rememberLiveVersion(channel: LiveChannel, quality: string) {
    if (this.loadLiveQualityMode() === 'auto') this.saveLiveQualityMode('manual');
    this.#store(CHOICE + favouriteKey(channel), quality);
  }
  /** Returns this channel to the automatic choice. */
  resetLiveVersion(channel: LiveChannel) {
    if (this.loadLiveQualityMode() !== 'auto') this.#store(CHOICE + favouriteKey(channel), AUTOMATIC);
  }

  /** Returns the id of the stream to play. */
  async pickLiveVersion(channel: LiveChannel) {
    const { failedStreams } = this.options;
    const version =
      channel.versions.length > 1
        ? (this.#chosenVersion(channel) ?? (await this.#pickAutomatically(channel)))
        : null;
    const streamId = version?.streamId ?? channel.streamId;
    if (!failedStreams.has(streamId)) return streamId;
    return failedStreams.inOrder(channel, streamId).find((other) => !failedStreams.has(other)) ?? streamId;
  }

  /** Whether the quality may change while the channel plays. */
  isLiveAutoQualityActive(channel: LiveChannel) {
    return regular(channel).length >= 2 && !this.#chosenVersion(channel);
  }

  #chosenVersion(channel: LiveChannel) {
    return this.loadLiveQualityMode() === 'auto'
      ? null
      : versionByLabel(channel, this.loadLiveVersionChoice(channel));
  }

  async #pickAutomatically(channel: LiveChannel) {
    const score = await this.options.network.measure();
    const ceiling = this.options.ceiling.tier;
    const versions = regular(channel);
    const fits = (version: ChannelVersion) => {
      const tier = qualityTier(version);
      return liveQualityRank(version) <= score && (tier === null || ceiling === null || tier <= ceiling);
    };
    return versions.find(fits) ?? versions.at(-1);
  }

  #load(key: string) {
    const scopeId = this.options.scopeId();
    return scopeId ? this.options.preferences.getText(`${key}_${scopeId}`) : undefined;
  }
  /** If the write fails, the viewer only has to choose again. */
  #store(key: string, value: string) {
    const scopeId = this.options.scopeId();
    if (scopeId) void this.options.preferences.set(`${key}_${scopeId}`, value).catch(ignoreExpectedFailure);
  }
}

/** Backups play only when they are picked by hand. */
const versionByLabel = (channel: LiveChannel, quality: string | null) =>
  regular(channel).find((version) => version.quality === quality) ?? null;

const regular = ({ versions }: LiveChannel) => versions.filter(({ isBackup }) => !isBackup);
