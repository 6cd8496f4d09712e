import { HOUR_MS, isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';

const RANK = 'live_auto_quality_ceiling_rank';
const SET_AT = 'live_auto_quality_ceiling_at';
const LASTS_MS = 6 * HOUR_MS;
/** Raising the ceiling beyond this tier removes it. */
const HIGHEST = 3;
const [SD, HD, FULL_HD] = [1, 2, 3];
const CARRIED_FOR_MS = 10 * MINUTE_MS;

/** The highest quality tier that recently played smoothly on this device; null when there is no limit. */
export class QualityCeiling {
  /**
   * The same for channels that come in several levels: libmpv's "hls-bitrate". Holds until the application ends, or
   * 20 calm minutes have passed.
   */
  hlsBitrate = 'max';
  /** The last channel of which a stream sent nothing, perhaps because it is too heavy. */
  #silent: { readonly channelId: number; readonly tier: number } | null = null;
  /** When each tier has shown a picture last. */
  readonly #shownAtMs = new Map<number, number>();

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
   * Call when a channel shows a picture, with its tier and the lowest that has sent nothing before. Such a stream is
   * probably dead. But on a very slow line all heavy streams look like that, so two channels in a row count, unless
   * the line has carried as much lately.
   */
  judgeSilence(channelId: number, tier: number | null, silentTier: number | null) {
    if (tier !== null) this.#shownAtMs.set(tier, performance.now());
    if (channelId === this.#silent?.channelId) return;
    const carried = this.#carriedTier;
    if (silentTier === null || silentTier <= carried) {
      this.#silent = null;
      return;
    }
    if (this.#silent) this.lowerTo(Math.max(carried, Math.min(silentTier, this.#silent.tier) - 1));
    this.#silent = { channelId, tier: silentTier };
  }

  /**
   * The highest tier of which the line has carried at least the beginning in the last ten minutes. Where a picture in
   * HD came in time, that of full HD would have begun to arrive.
   */
  get #carriedTier() {
    const since = performance.now() - CARRIED_FOR_MS;
    const shown = Math.max(SD, ...[...this.#shownAtMs].flatMap(([tier, at]) => (at > since ? tier : [])));
    return shown === HD ? FULL_HD : shown;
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
