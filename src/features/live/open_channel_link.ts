import type { LiveTvStore } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import { calledSo, listedChannel } from './listed_channel.ts';

interface LinkServices {
  readonly liveTv: Pick<LiveTvStore, 'channels' | 'channelByStreamId' | 'isLoaded'>;
  readonly liveTuner: Pick<LiveTuner, 'tune'>;
}

/**
 * Opens a link such as korvello://content/live/55?name=Sport. Returns 'later' while the channel is unknown,
 * and 'missing' when Next Up should open instead. Providers renumber their streams, so a stored list is only
 * trusted when the name matches as well.
 */
export async function openChannelLink(link: URL, services: LinkServices) {
  const { liveTv, liveTuner } = services;
  const id = link.pathname.split('/').filter(Boolean)[1] ?? '';
  if (!/^\d+$/.test(id)) return undefined;
  const name = link.searchParams.get('name') ?? '';
  const byId = liveTv.channelByStreamId(Number(id));
  if (!liveTv.isLoaded && (!byId || (name && !calledSo(name)(byId)))) return 'later';
  const channel = await listedChannel(liveTv, Number(id), name);
  if (!channel) {
    const hasFallback = liveTv.channels.length > 0 && link.searchParams.get('fb') === 'nextup';
    return hasFallback ? 'missing' : 'later';
  }
  await liveTuner.tune(channel);
  return undefined;
}
