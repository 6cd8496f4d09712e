import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { hasExplicitQuality } from '#text/version_menu.ts';
import type { MatchedEvent } from '../data/channels/where_to_watch.ts';
import { firstOfEach } from '../data/event_presentation.ts';
import type { EventChannel } from '../data/records.ts';

/** One stream on which a match can be watched. */
export interface WatchOption {
  /** The event's channel that the stream belongs to. */
  readonly channel: EventChannel;
  readonly streamId: number;
  readonly quality: string | null;
  /** The first option that is not a replay. */
  readonly recommended: boolean;
  /** The stream stands for a whole guessed channel, which then plays in the viewer's preferred quality. */
  readonly ownStream: boolean;
}

type PlaylistChannel = Pick<LiveChannel, 'streamId' | 'versions'>;

const explicitQuality = (version: ChannelVersion | undefined) =>
  version && hasExplicitQuality(version) ? version.quality : null;

/** The event's channels in their order, each followed by its other qualities. A finished event has none. */
export function matchWatchOptions(
  { status, watch }: MatchedEvent,
  channelOf: (streamId: number) => PlaylistChannel | null,
): WatchOption[] {
  if (status === 'finished') return [];
  const options = firstOfEach(
    watch.channels.flatMap((channel) => streamsOf(channel, channelOf(channel.streamId))),
    ({ streamId }) => streamId,
  );
  const recommended = options.find(({ channel }) => !channel.replay);
  return options.map((option) => ({ ...option, recommended: option === recommended }));
}

function streamsOf(channel: EventChannel, held: PlaylistChannel | null) {
  const stream = (streamId: number, quality: string | null, ownStream = false) => ({
    channel,
    streamId,
    quality,
    ownStream,
  });
  const versions = held?.versions.filter(({ isBackup }) => !isBackup) ?? [];
  const others = versions.map((version) => stream(version.streamId, explicitQuality(version)));
  if (channel.probable && held)
    return [stream(held.streamId, explicitQuality(held.versions[0]), true), ...others.slice(1)];
  const listed = versions.findLast(({ streamId }) => streamId === channel.streamId) ?? held?.versions[0];
  return [stream(channel.streamId, channel.quality?.toUpperCase() ?? explicitQuality(listed)), ...others];
}

export const recommendedOption = (options: readonly WatchOption[]) =>
  options.find(({ recommended }) => recommended) ?? options[0];

export const watchOptionChannel = ({ channel, streamId, quality, ownStream }: WatchOption): EventChannel => ({
  ...channel,
  streamId,
  quality,
  probable: ownStream,
});

/** The television's short form. */
export function displayQualityLabel(quality: string) {
  const label = quality.toUpperCase();
  if (label === 'UHD' || label === 'UHD 4K') return '4K';
  return label === 'FHD+' ? 'FHD' : label;
}

export function qualityTag(quality: string) {
  const label = displayQualityLabel(quality);
  return label === '4K' ? 'UHD 4K' : label;
}

/** Stands in for a missing logo: the start of the name and the channel's number. */
export function channelShortLabel(name: string) {
  const start = name.trim().split(/\s+/)[0]!.slice(0, 5);
  const number = /\d+/.exec(name)?.[0];
  return number && !start.includes(number) ? `${start} ${number}` : start;
}
