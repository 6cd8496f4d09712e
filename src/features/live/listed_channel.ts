import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { countryOfChannel } from '#text/channels/country.ts';
import { channelMatchKey } from '#text/channels/match_key.ts';

/** Whether a channel of the list can be the one that is known by this name, as anybody may write it. */
export function isCalled({ name, displayName }: Pick<LiveChannel, 'name' | 'displayName'>, wanted: string) {
  const key = channelMatchKey(wanted);
  if (channelMatchKey(name) !== key && channelMatchKey(displayName) !== key) return false;
  const [country, other] = [countryOfChannel(wanted), countryOfChannel(name)];
  return country === null || other === null || country === other;
}

/**
 * The channel that was known by this number and name. Providers renumber their streams, so the number only counts where
 * no channel has the name.
 */
export function listedChannel(
  liveTv: Pick<LiveTvStore, 'channels' | 'channelByStreamId'>,
  streamId: number,
  name: string,
) {
  const byNumber = liveTv.channelByStreamId(streamId);
  if (!channelMatchKey(name) || (byNumber && isCalled(byNumber, name))) return byNumber;
  return liveTv.channels.find((channel) => isCalled(channel, name)) ?? byNumber;
}
