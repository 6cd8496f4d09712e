import { MINUTE_MS } from '#core/days.ts';
import type { ChannelVersion } from '#provider/catalogue/records.ts';
import { qualityTier } from '#text/version_menu.ts';

const FIRST_PICTURE_MS = 6500;
const GRACE_MS = 3000;
const LONG_GRACE_MS = 20_000;
const STALL_MS = 1500;
const LONG_STALL_MS = 5000;
const STALLS_COUNT_FOR_MS = 90_000;
const MOST_STALLS = 1;
const STABLE_MS = 20 * MINUTE_MS;

export interface AutoQualityMoment {
  readonly now: number;
  readonly hasPicture: boolean;
  /** How long the picture has stood still; 0 while it moves or is paused. */
  readonly stalledMs: number;
  /** True when the quality may be changed without asking. */
  readonly isAutomatic: boolean;
  readonly hasLighter: boolean;
}
export type AutoQualityAction =
  | { kind: 'none' | 'raiseCeiling' | 'hintLighter' }
  | { kind: 'stepDown'; reason: string }
  | { kind: 'lowerCeiling'; tier: number };

const NONE: AutoQualityAction = { kind: 'none' };

/** Decides on quality changes for one opening of a channel. It asks for a lighter quality at most once. */
export class AutoQualityRules {
  #pictureSince: number | null = null;
  #stableSince = 0;
  #stallSince: number | null = null;
  #stalls: number[] = [];
  #hasDecided = false;
  #hasRaised = false;
  #hasHinted = false;
  #hasLongGrace: boolean;
  #tierToKeep: number | null;

  constructor(
    private openedAt: number,
    /**
     * Set when this opening follows a step down. It gets a longer grace period, and
     * its tier becomes the ceiling. Null when the step says nothing about the network.
     */
    steppedDownTo?: { tier: number | null },
  ) {
    this.#hasLongGrace = steppedDownTo !== undefined;
    this.#tierToKeep = steppedDownTo?.tier ?? null;
  }

  /** The provider has refused the stream so far, which says nothing about the network. */
  beginAgain(now: number) {
    this.openedAt = now;
  }

  judge(moment: AutoQualityMoment): AutoQualityAction {
    const { now, hasPicture, isAutomatic } = moment;
    if (!hasPicture) {
      const isLate = now - this.openedAt > FIRST_PICTURE_MS;
      return isLate && isAutomatic && !this.#hasLongGrace
        ? this.#stepDown(moment, 'no picture in 6.5 s')
        : NONE;
    }
    if (this.#pictureSince === null) {
      this.#pictureSince = now;
      this.#stableSince = now;
      const tier = this.#tierToKeep;
      if (tier !== null) return { kind: 'lowerCeiling', tier };
    }
    if (now - this.#pictureSince < (this.#hasLongGrace ? LONG_GRACE_MS : GRACE_MS)) return NONE;
    this.#hasLongGrace = false;
    return moment.stalledMs > STALL_MS ? this.#judgeStall(moment) : this.#judgeCalm(moment);
  }

  #judgeCalm({ now }: AutoQualityMoment): AutoQualityAction {
    if (this.#stallSince !== null) this.#stableSince = now;
    this.#stallSince = null;
    if (this.#hasRaised || now - this.#stableSince < STABLE_MS) return NONE;
    this.#hasRaised = true;
    return { kind: 'raiseCeiling' };
  }

  #judgeStall(moment: AutoQualityMoment): AutoQualityAction {
    const { now, stalledMs, isAutomatic, hasLighter } = moment;
    if (this.#stallSince === null) {
      this.#stallSince = now - stalledMs;
      this.#stalls.push(now);
    }
    this.#stalls = this.#stalls.filter((at) => now - at <= STALLS_COUNT_FOR_MS);
    const isLong = now - this.#stallSince > LONG_STALL_MS;
    if (isAutomatic) {
      if (isLong) return this.#stepDown(moment, 'a wait of more than 5 s');
      return this.#stalls.length > MOST_STALLS ? this.#stepDown(moment, '2 waits in 90 s') : NONE;
    }
    if (!isLong || this.#hasHinted || !hasLighter) return NONE;
    this.#hasHinted = true;
    return { kind: 'hintLighter' };
  }

  #stepDown({ hasLighter }: AutoQualityMoment, reason: string): AutoQualityAction {
    if (this.#hasDecided) return NONE;
    this.#hasDecided = true;
    if (hasLighter) return { kind: 'stepDown', reason };
    this.#hasLongGrace = true;
    return NONE;
  }
}

/** The next best quality below the one that plays; null when there is none. */
export function nextLighterVersion(versions: readonly ChannelVersion[], streamId: number | null) {
  const regular = versions.filter(({ isBackup }) => !isBackup);
  const at = regular.findIndex((version) => version.streamId === streamId);
  const current = regular[at];
  if (!current) return null;
  const tier = qualityTier(current);
  if (tier === null) return regular[at + 1] ?? null;
  let best: ChannelVersion | null = null;
  for (const version of regular) {
    const other = qualityTier(version) ?? tier;
    if (other < tier && other > (best ? qualityTier(best)! : 0)) best = version;
  }
  return best;
}
