import type { LiveTvStore } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelMatchKey } from '#text/channels/match_key.ts';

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
  const key = channelMatchKey(link.searchParams.get('name'));
  const isCalledSo = ({ name, displayName }: LiveChannel) =>
    channelMatchKey(name) === key || channelMatchKey(displayName) === key;
  const byId = liveTv.channelByStreamId(Number(id));
  if (!liveTv.isLoaded && (!byId || (key && !isCalledSo(byId)))) return 'later';
  const channel = byId ?? (key ? liveTv.channels.find(isCalledSo) : undefined);
  if (!channel) {
    const hasFallback = liveTv.channels.length > 0 && link.searchParams.get('fb') === 'nextup';
    return hasFallback ? 'missing' : 'later';
  }
  await liveTuner.tune(channel);
  return undefined;
}
