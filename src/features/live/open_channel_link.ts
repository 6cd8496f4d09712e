import type { Destinations } from '#core/services/destinations.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import { channelMatchKey } from '#text/channels/match_key.ts';
import { calledSo, listedChannel } from './listed_channel.ts';

interface LinkServices {
  readonly liveTv: Pick<LiveTvStore, 'channels' | 'channelByStreamId' | 'isLoaded'>;
  readonly liveTuner: Pick<LiveTuner, 'tune'>;
  readonly destinations: Pick<Destinations, 'open'>;
}

/**
 * Opens a link such as korvello://content/live/55?name=Sport. Returns 'later' while the channel is unknown,
 * and 'missing' when Next Up should open instead. Providers renumber their streams, and another playlist has other
 * numbers. So where the list has no channel of that name, it is shown itself.
 */
export async function openChannelLink(link: URL, services: LinkServices) {
  const { liveTv, liveTuner, destinations } = services;
  const id = link.pathname.split('/').filter(Boolean)[1] ?? '';
  if (!/^\d+$/.test(id)) return undefined;
  const name = link.searchParams.get('name') ?? '';
  const byId = liveTv.channelByStreamId(Number(id));
  if (!liveTv.isLoaded && (!byId || (name && !calledSo(name)(byId)))) return 'later';
  const channel = await listedChannel(liveTv, Number(id), name);
  const isNamed = channelMatchKey(name) !== '';
  if (channel && (!isNamed || calledSo(name)(channel))) {
    await liveTuner.tune(channel);
    return undefined;
  }
  if (liveTv.channels.length === 0) return 'later';
  if (link.searchParams.get('fb') === 'nextup') return 'missing';
  if (!isNamed) return 'later';
  destinations.open('liveTv');
  return undefined;
}
