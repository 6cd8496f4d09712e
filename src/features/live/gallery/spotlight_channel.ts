import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';

type Guide = Pick<LiveTvStore, 'favouriteChannels' | 'currentProgrammeFor' | 'hasGuideData'>;

/**
 * Picks the channel to feature above a list: a favourite if possible, and one that
 * is known to show something.
 */
export function spotlightChannel(liveTv: Guide, channels: readonly LiveChannel[]) {
  const listed = new Set(channels);
  const favourites = liveTv.favouriteChannels().filter((channel) => listed.has(channel));
  const isOnAir = ({ streamId }: LiveChannel) => liveTv.currentProgrammeFor(streamId) !== null;
  return (
    favourites.find(isOnAir) ??
    favourites.find(({ isAdult }) => !isAdult) ??
    (liveTv.hasGuideData ? channels.find(isOnAir) : undefined) ??
    channels[0]
  );
}
