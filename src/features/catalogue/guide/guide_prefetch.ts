import { isYoungerThan } from '#core/days.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { ProgrammeGuide } from './programme_guide.ts';

export interface GuidePrefetchParts {
  guide: Pick<ProgrammeGuide, 'isLoading' | 'isEpgSettled' | 'requestEpg'>;
  channels: () => readonly LiveChannel[];
  favourites: () => readonly LiveChannel[];
  /** Whether the provider's first answer brings the programmes of all channels. */
  comesWhole: () => boolean;
  isLowTierTv: boolean;
}

const FAVOURITES_MS = 400;
const LOW_TIER_FAVOURITES_MS = 3000;
const MOST_FAVOURITES = 12;
const MOST_CHANNELS = 30;
/** These are enough to get a whole guide. Where a portal refuses that, each channel costs a request. */
const MOST_OF_WHOLE = 12;
const CHANNELS_PAUSE_MS = 30_000;

/** Prefetches the programmes of the channels that the viewer is likely to look at first. */
export class GuidePrefetch {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #channelsRequestedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly parts: GuidePrefetchParts) {}

  /** Debounced, so that several changes in a row cause one request. */
  scheduleFavourites() {
    clearTimeout(this.#timer);
    const delayMs = this.parts.isLowTierTv ? LOW_TIER_FAVOURITES_MS : FAVOURITES_MS;
    this.#timer = setTimeout(() => {
      const favourites = this.parts.favourites().filter(({ isAdult }) => !isAdult);
      this.#request(favourites.slice(0, MOST_FAVOURITES));
    }, delayMs);
  }

  /** Called after each load of the channels. */
  channelsLoaded() {
    const { guide, isLowTierTv, channels, favourites, comesWhole } = this.parts;
    if (isLowTierTv || guide.isLoading || isYoungerThan(CHANNELS_PAUSE_MS, this.#channelsRequestedAt)) return;
    const most = comesWhole() ? MOST_OF_WHOLE : MOST_CHANNELS;
    const first = new Set<LiveChannel>();
    for (const list of [favourites(), channels()])
      for (const channel of list) {
        if (first.size === most) break;
        if (channel.epgChannelId !== null && !guide.isEpgSettled(channel.streamId)) first.add(channel);
      }
    if (first.size === 0) return;
    this.#channelsRequestedAt = Date.now();
    this.#request([...first]);
  }

  reset() {
    clearTimeout(this.#timer);
    this.#channelsRequestedAt = Number.NEGATIVE_INFINITY;
  }

  #request(channels: readonly LiveChannel[]) {
    const { guide } = this.parts;
    const unknown = channels.map(({ streamId }) => streamId).filter((id) => !guide.isEpgSettled(id));
    if (unknown.length > 0) void guide.requestEpg(unknown).catch(ignoreExpectedFailure);
  }
}
