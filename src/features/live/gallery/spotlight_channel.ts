import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';

type Guide = Pick<LiveTvStore, 'favouriteChannels' | 'currentProgrammeFor' | 'hasGuideData' | 'isForAdults'>;

/**
 * Picks the channel to feature above a list: a favourite if possible, and one that
 * is known to show something. One for adults only where the list has no others.
 */
export function spotlightChannel(liveTv: Guide, channels: readonly LiveChannel[]) {
  const others = channels.filter((channel) => !liveTv.isForAdults(channel));
  const offered = others.length > 0 ? others : channels;
  const listed = new Set(offered);
  const favourites = liveTv.favouriteChannels().filter((channel) => listed.has(channel));
  const isOnAir = ({ streamId }: LiveChannel) => liveTv.currentProgrammeFor(streamId) !== null;
  return (
    favourites.find(isOnAir) ??
    favourites[0] ??
    (liveTv.hasGuideData ? offered.find(isOnAir) : undefined) ??
    offered[0]
  );
}
