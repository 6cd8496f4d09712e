import { TimeSlices } from '#core/time_slices.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { countryOfChannel } from '#text/channels/country.ts';
import { channelMatchKey, channelOwnName, parseChannelName } from '#text/channels/match_key.ts';

const CHANNELS_BETWEEN_RESTS = 32;

/** A test for channels that can be the one that is known by this name, as anybody may write it. */
export function calledSo(wanted: string) {
  const key = channelMatchKey(wanted);
  const country = countryToldBy(wanted);
  return ({ name, displayName }: Pick<LiveChannel, 'name' | 'displayName'>) => {
    if (channelMatchKey(name) !== key && channelMatchKey(displayName) !== key) return false;
    const own = country && countryToldBy(name);
    return !own || own === country;
  };
}

/**
 * The country that a name tells beside the channel's own name. "RTL" can be any country's, also if it is best known in
 * one.
 */
const countryToldBy = (name: string) =>
  channelOwnName(name) === name.trim() ? parseChannelName(name).country : countryOfChannel(name);

/**
 * The channel that was known by this number and name. Providers renumber their streams, so the number only counts where
 * no channel has the name.
 */
export async function listedChannel(
  liveTv: Pick<LiveTvStore, 'channels' | 'channelByStreamId'>,
  streamId: number,
  name: string,
) {
  const byNumber = liveTv.channelByStreamId(streamId);
  const key = channelMatchKey(name);
  const isCalledSo = calledSo(name);
  if (!key || (byNumber && isCalledSo(byNumber))) return byNumber;
  // Reading all names of a long list takes up to a second. Nearly always the longest word is spelled the same.
  const [longest = ''] = key.split(/[^\p{L}\p{M}\p{N}]+/u).sort((one, other) => other.length - one.length);
  const isAlike = (channel: LiveChannel) =>
    `${channel.name} ${channel.displayName ?? ''}`.toLowerCase().includes(longest);
  const alike = liveTv.channels.find((channel) => isAlike(channel) && isCalledSo(channel));
  if (alike) return alike;
  const slices = new TimeSlices();
  for (const [at, channel] of liveTv.channels.entries()) {
    if (isCalledSo(channel)) return channel;
    if (at % CHANNELS_BETWEEN_RESTS === 0) await slices.rest();
  }
  return byNumber;
}
