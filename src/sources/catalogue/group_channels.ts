/*
 * Turns rows of live streams into channels. Each row is first read as a single stream, then
 * streams whose names are equal without their variant tags are joined, and each group becomes one
 * channel with a choice of qualities. Headings are dropped twice: by the row's name, and again
 * once the channel's name has been cleaned.
 */
import { cleanChannelName } from '#text/channel_names.ts';
import { stripVariantTags } from '#text/grouping_keys.ts';
import { byLiveRank, liveVariantOf, type NamedVariant } from '#text/quality_labels.ts';
import { nonEmptyText, type Row } from '#text/row_values.ts';
import { isPlaceholderChannel, isSeparatorName } from '#text/separator_names.ts';
import type { LiveChannel } from './records.ts';
import { catalogIdOfRow, isYes } from './row_facts.ts';

/** One quality or backup of a channel. */
export interface ChannelStream extends NamedVariant {
  streamId: number;
  name: string;
  logo: string | null;
  categoryId: string | null;
  epgChannelId: string | null;
  isAdult: boolean;
}

/** Returns null for a row without a stream id, and for a section heading. */
export function readChannelRow(row: Row): ChannelStream | null {
  const streamId = catalogIdOfRow(row.stream_id);
  const name = nonEmptyText(row.name) ?? 'Sans nom';
  if (streamId === null || isSeparatorName(name)) return null;
  return {
    ...liveVariantOf(name),
    streamId,
    name,
    logo: nonEmptyText(row.stream_icon),
    categoryId: nonEmptyText(row.category_id),
    epgChannelId: nonEmptyText(row.epg_channel_id),
    isAdult: isYes(row.is_adult),
  };
}

/** One channel for all of its qualities and backups, in the order of their first streams. */
export function joinChannels(streams: readonly ChannelStream[]): LiveChannel[] {
  // A Map keeps the order of insertion, so a channel stays where its first stream stood, even if a
  // better quality follows much later.
  const channels = new Map<string, ChannelStream[]>();
  for (const stream of streams) {
    const key = stripVariantTags(stream.name);
    const known = channels.get(key);
    if (known) known.push(stream);
    else channels.set(key, [stream]);
  }
  // A heading can hide behind a quality: "##### CINEMA ##### HD".
  return Array.from(channels.values(), toChannel).filter((channel) => !isPlaceholderChannel(channel));
}

/**
 * Needs at least one stream, which joinChannels ensures by starting each group with one.
 */
function toChannel(streams: readonly ChannelStream[]): LiveChannel {
  const qualities = new Map<string, ChannelStream>();
  // Sorts a copy, because the category below is that of the first stream in list order. Of streams
  // with the same quality, the one ranked first is kept: HD, FHD and HD leave two resolutions. The
  // dropped stream still counts for the categories, the guide id and the adult mark.
  for (const stream of [...streams].sort(byLiveRank))
    if (!qualities.has(stream.quality)) qualities.set(stream.quality, stream);
  const kept = [...qualities.values()];
  const best = kept[0]!;
  return {
    streamId: best.streamId,
    name: cleanChannelName(best.name),
    displayName: null,
    logo: best.logo,
    categoryId: streams[0]!.categoryId,
    categoryIds: [...new Set(streams.flatMap(({ categoryId }) => categoryId ?? []))],
    epgChannelId: streams.find(({ epgChannelId }) => epgChannelId !== null)?.epgChannelId ?? null,
    added: null,
    isAdult: streams.some(({ isAdult }) => isAdult),
    resolutions: kept.map(({ streamId, quality, isBackup }) => ({
      streamId,
      quality,
      label: '',
      rank: 0,
      isBackup,
    })),
  };
}
