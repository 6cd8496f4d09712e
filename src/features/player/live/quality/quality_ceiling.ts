import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';

const RANK = 'live_auto_quality_ceiling_rank';
const SET_AT = 'live_auto_quality_ceiling_at';
const LASTS_MS = 6 * HOUR_MS;
/** Raising the ceiling beyond this tier removes it. */
const HIGHEST = 3;

/** The highest quality tier that recently played smoothly on this device; null when there is no limit. */
export class QualityCeiling {
  /**
   * The same for channels that come in several levels: libmpv's "hls-bitrate". Holds until the application ends, or
   * 20 calm minutes have passed.
   */
  hlsBitrate = 'max';
  /** The last channel whose first stream sent nothing. */
  #silentChannel: number | null = null;

  constructor(private readonly preferences: Preferences) {}

  get tier() {
    const tier = this.preferences.getInteger(RANK);
    const setAt = this.preferences.getInteger(SET_AT);
    if (tier === undefined || setAt === undefined) return null;
    if (isYoungerThan(LASTS_MS, setAt)) return tier;
    this.#store(null);
    return null;
  }

  lowerTo(tier: number) {
    this.#store(Math.min(this.tier ?? tier, tier));
  }

  /**
   * Call when a channel plays. `tier` is set if its first stream has sent nothing and a lighter one plays. That stream
   * is probably dead. But on a very slow line all heavy streams look like that, so two channels in a row count.
   */
  judgeSilence(channelId: number, tier: number | null) {
    if (channelId === this.#silentChannel) return;
    if (tier !== null && this.#silentChannel !== null) this.lowerTo(tier);
    this.#silentChannel = tier === null ? null : channelId;
  }

  raise() {
    const { tier } = this;
    if (tier !== null) this.#store(tier < HIGHEST ? tier + 1 : null);
  }

  /** If the write fails, the next channel merely opens in a heavier quality. */
  #store(tier: number | null) {
    const { preferences } = this;
    const writes =
      tier === null
        ? [preferences.remove(RANK), preferences.remove(SET_AT)]
        : [preferences.set(RANK, tier), preferences.set(SET_AT, Date.now())];
    void Promise.all(writes).catch(ignoreExpectedFailure);
  }
}
