import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { PreferencesStore } from '#platform/platform.ts';
import type { ChannelResolution, LiveChannel } from '#sources/catalogue/records.ts';
import { favoriteKey } from '#text/channel_names.ts';
import { liveQualityRank } from '#text/quality_labels.ts';
import { qualityTier } from '#text/version_menu.ts';
import type { NetworkCost } from './network_cost.ts';
import type { QualityCeiling } from './quality_ceiling.ts';

const MODES = ['auto', 'manual', 'ask'] as const;
/** Whether channels choose their quality, keep the one that the viewer chose, or ask him first. */
export type QualityMode = (typeof MODES)[number];

export interface LiveQualityOptions {
  preferences: PreferencesStore;
  network: Pick<NetworkCost, 'measure'>;
  ceiling: Pick<QualityCeiling, 'tier'>;
  /** Whose choices count: the profile, else the user. Null while nobody is there. */
  scopeId: () => string | null;
}

/** Stored in place of a quality: this channel is not to be asked about again. */
const AUTOMATIC = 'auto';

/** Which of a channel's streams plays. */
export class LiveQuality {
  constructor(private readonly options: LiveQualityOptions) {}

  loadLiveQualityMode(): QualityMode {
    const stored = this.#load('live_quality_mode');
    return MODES.find((mode) => mode === stored) ?? 'auto';
  }
  saveLiveQualityMode(mode: QualityMode) {
    this.#store('live_quality_mode', mode);
  }

  /** A quality, "auto", or null while the viewer has not chosen. */
  loadLiveVariantChoice(channel: LiveChannel) {
    return this.#load(choiceKey(channel)) || null;
  }

  /** Has the viewer to choose before this channel opens? */
  asksFor(channel: LiveChannel) {
    return (
      channel.resolutions.length > 1 &&
      this.loadLiveQualityMode() === 'ask' &&
      this.loadLiveVariantChoice(channel) === null
    );
  }

  /** The viewer has picked a quality. From now on his picks count. */
  rememberLiveVariant(channel: LiveChannel, quality: string) {
    if (this.loadLiveQualityMode() === 'auto') this.saveLiveQualityMode('manual');
    this.#store(choiceKey(channel), quality);
  }
  /** The viewer leaves the quality of this channel to us. */
  resetLiveVariant(channel: LiveChannel) {
    if (this.loadLiveQualityMode() !== 'auto') this.#store(choiceKey(channel), AUTOMATIC);
  }

  /** Answers the id of the stream to play. */
  async pickLiveVariant(channel: LiveChannel) {
    if (channel.resolutions.length <= 1) return channel.streamId;
    return (
      (this.#chosenVariant(channel) ?? (await this.#pickAutomatically(channel)))?.streamId ?? channel.streamId
    );
  }

  /** May the quality change while the channel plays? */
  isLiveAutoQualityActive(channel: LiveChannel) {
    return regular(channel).length >= 2 && !this.#chosenVariant(channel);
  }

  #chosenVariant(channel: LiveChannel) {
    return this.loadLiveQualityMode() === 'auto'
      ? null
      : variantByLabel(channel, this.loadLiveVariantChoice(channel));
  }

  async #pickAutomatically(channel: LiveChannel) {
    const score = await this.options.network.measure();
    const ceiling = this.options.ceiling.tier;
    const variants = regular(channel);
    const fits = (variant: ChannelResolution) => {
      const tier = qualityTier(variant);
      return liveQualityRank(variant) <= score && (tier === null || ceiling === null || tier <= ceiling);
    };
    return variants.find(fits) ?? variants.at(-1);
  }

  #load(key: string) {
    const scopeId = this.options.scopeId();
    return scopeId ? this.options.preferences.getText(`${key}_${scopeId}`) : undefined;
  }
  /** A write that fails costs a choice that has to be made again. */
  #store(key: string, value: string) {
    const scopeId = this.options.scopeId();
    if (scopeId) void this.options.preferences.set(`${key}_${scopeId}`, value).catch(ignoreExpectedFailure);
  }
}

/** Backups only serve when they are picked by hand. */
const variantByLabel = (channel: LiveChannel, quality: string | null) =>
  regular(channel).find((variant) => variant.quality === quality) ?? null;

const choiceKey = (channel: LiveChannel) => `live_quality_channel_${favoriteKey(channel)}`;
const regular = ({ resolutions }: LiveChannel) => resolutions.filter(({ isBackup }) => !isBackup);
