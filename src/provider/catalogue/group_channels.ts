import { addTo } from '#core/add_to.ts';
import { type Row, textOf } from '#core/read_values.ts';
import { cleanChannelName } from '#text/channels/listed_name.ts';
import { type ChannelReading, readChannelName } from '#text/channels/provider_name.ts';
import { isSeparatorName } from '#text/channels/separator_names.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { packFormerNames } from '#text/channels/stored_key.ts';
import { byLiveRank } from '#text/channels/stream_quality.ts';
import { withoutEntities } from '#text/entities.ts';
import { categoryIdsOfRow } from '#text/row_values.ts';
import type { LiveChannel } from './records.ts';
import { catalogueIdOfRow, isYes } from './row_facts.ts';
import { joinCategories } from './title_versions.ts';

/** One quality or backup of a channel. */
export interface ChannelStream extends Omit<ChannelReading, 'quality'> {
  streamId: number;
  /** As the provider writes it. */
  rawName: string;
  quality: string;
  qualityKnown: boolean;
  logo: string | null;
  /** The main one of `categoryIds`. */
  categoryId: string | null;
  categoryIds: readonly string[];
  epgChannelId: string | null;
  isAdult: boolean;
  hasArchive: boolean | undefined;
}

/** Returns null for a row without a stream id, and for a section heading. */
export function readChannelRow(row: Row): ChannelStream | null {
  const streamId = catalogueIdOfRow(row.stream_id);
  const given = textOf(row.name);
  const name = given?.trim() ? given : 'Sans nom';
  if (streamId === null || isSeparatorName(name)) return null;
  const read = readChannelName(name);
  const categoryIds = categoryIdsOfRow(row);
  return {
    name: withoutEntities(read.name),
    key: read.key,
    quality: read.quality ?? 'SD',
    qualityKnown: read.quality !== null,
    isBackup: read.isBackup,
    streamId,
    rawName: name,
    logo: textOf(row.stream_icon),
    categoryId: categoryIds[0] ?? null,
    categoryIds,
    epgChannelId: textOf(row.epg_channel_id),
    isAdult: isYes(row.is_adult),
    hasArchive: row.tv_archive === undefined || row.tv_archive === null ? undefined : isYes(row.tv_archive),
  };
}

/** One channel for all of its qualities and backups, in the order of their first streams. */
export function joinChannels(streams: readonly ChannelStream[]): LiveChannel[] {
  const plainKeys = keysWithoutCountry(streams);
  const letterless = keysWithoutLetter(streams);
  const keyOf = (stream: ChannelStream) => {
    const key = letterless.get(stream) ?? stream.key;
    return plainKeys.get(key) ?? key;
  };
  const namesakeKeys = new Map<ChannelStream, string>();
  for (const namesakes of groupBy(streams, keyOf).values())
    if (namesakes.length > 1) tellApart(namesakes, namesakeKeys);
  const channels = groupBy(streams, (stream) => keyOf(stream) + (namesakeKeys.get(stream) ?? ''));
  return [...channels.values()].flatMap((group) => toChannel(group) ?? []);
}

/**
 * Beside "FRANCE 2" in the same category, "FR - FRANCE 2" is no other channel. Beside "DE -
 * NOVA" too, "FR - NOVA" is.
 */
function keysWithoutCountry(streams: readonly ChannelStream[]) {
  const listed = new Set(streams.map(({ categoryId, key }) => `${categoryId}\n${key}`));
  const countriesOf = new Map<string, Set<string>>();
  for (const { categoryId, key, name } of streams) {
    const plain = /^[a-z]{2} (.+)$/.exec(key)?.[1];
    if (!plain || !listed.has(`${categoryId}\n${plain}`) || channelDisplayName({ name }) === name) continue;
    const countries = countriesOf.get(plain);
    if (countries) countries.add(key);
    else countriesOf.set(plain, new Set([key]));
  }
  return new Map(
    [...countriesOf].flatMap(([plain, keys]) => (keys.size === 1 ? [[[...keys][0]!, plain] as const] : [])),
  );
}

/** "RAI 2" and "RAI 2 (D)" are two streams of one channel when they have the same programmes. */
function keysWithoutLetter(streams: readonly ChannelStream[]) {
  const keys = new Map<ChannelStream, string>();
  const plainKeyOf = ({ key }: ChannelStream) => (/[)\]]$/.test(key) ? key.replace(LETTER, '') : key);
  const lettered = new Set(
    streams.flatMap((stream) => (plainKeyOf(stream) === stream.key ? [] : plainKeyOf(stream))),
  );
  if (lettered.size === 0) return keys;
  const namesakes = streams.filter((stream) => stream.epgChannelId && lettered.has(plainKeyOf(stream)));
  for (const group of groupBy(namesakes, (stream) => `${guideIdOf(stream)}\n${plainKeyOf(stream)}`).values())
    if (group.some(({ key }) => key !== group[0]!.key))
      for (const stream of group) keys.set(stream, plainKeyOf(stream));
  return keys;
}
const LETTER = / [([][a-z][)\]]$/;

/**
 * Streams of one name are different channels when both their guide ids and their categories differ, like
 * "Nova TV" of two countries. Adds a key for each such channel's streams to `keys`.
 */
function tellApart(namesakes: readonly ChannelStream[], keys: Map<ChannelStream, string>) {
  const byGuideId = groupBy(namesakes, guideIdOf);
  const withoutGuideId = byGuideId.get('') ?? [];
  byGuideId.delete('');
  if (byGuideId.size < 2) return;
  const keyByCategory = new Map<string | null, string>();
  for (const [guideId, streams] of byGuideId) {
    const { categoryId } = streams[0]!;
    const isInOneCategory = streams.every((stream) => stream.categoryId === categoryId);
    const key = isInOneCategory ? `\ncategory ${categoryId}` : `\nguide ${guideId}`;
    for (const stream of streams) {
      keys.set(stream, key);
      if (!keyByCategory.has(stream.categoryId)) keyByCategory.set(stream.categoryId, key);
    }
  }
  const [firstKey] = keyByCategory.values();
  for (const stream of withoutGuideId) keys.set(stream, keyByCategory.get(stream.categoryId) ?? firstKey!);
}

/** "NovaTV.hr@HD" and "NovaTV.hr@SD" are two feeds of one channel. */
const guideIdOf = ({ epgChannelId }: ChannelStream) => (epgChannelId ?? '').split('@')[0]!.toLowerCase();

function groupBy(streams: readonly ChannelStream[], keyOf: (stream: ChannelStream) => string) {
  const groups = new Map<string, ChannelStream[]>();
  for (const stream of streams) addTo(groups, keyOf(stream), stream);
  return groups;
}

function toChannel(streams: readonly ChannelStream[]): LiveChannel | null {
  const qualities = new Map<string, ChannelStream>();
  // Of two equal streams the one that can be replayed is kept.
  const byRank = (one: ChannelStream, other: ChannelStream) =>
    byLiveRank(one, other) || Number(other.hasArchive ?? false) - Number(one.hasArchive ?? false);
  for (const stream of [...streams].sort(byRank))
    if (!qualities.has(stream.quality)) qualities.set(stream.quality, stream);
  const kept = [...qualities.values()];
  const best = kept[0]!;
  const others = streams.filter((stream) => stream !== best);
  const listedNames = [best, ...others].map(({ rawName }) => cleanChannelName(rawName));
  // A heading can hide behind a quality: "##### CINEMA ##### HD".
  if (isSeparatorName(listedNames[0]!)) return null;
  // One stream may be called "Arena HD World" and the next "Arena World FHD".
  const { name } = kept.reduce((plainest, stream) =>
    stream.name.length < plainest.name.length ? stream : plainest,
  );
  const categoryIds = joinCategories(streams);
  const guideId = streams.find(({ epgChannelId }) => epgChannelId !== null)?.epgChannelId ?? null;
  return {
    streamId: best.streamId,
    name,
    displayName: null,
    logo: best.logo,
    categoryId: categoryIds[0] ?? null,
    categoryIds,
    epgChannelId: guideId,
    added: null,
    isAdult: streams.some(({ isAdult }) => isAdult),
    versions: kept.map(({ streamId, quality, isBackup, qualityKnown, hasArchive, epgChannelId }) => ({
      streamId,
      quality,
      label: '',
      rank: 0,
      isBackup,
      qualityKnown,
      ...(hasArchive !== undefined && { hasArchive }),
      ...(guideId !== null && epgChannelId === null && { lacksGuide: true }),
    })),
    otherStreamIds: streams.flatMap((stream) =>
      qualities.get(stream.quality) === stream ? [] : stream.streamId,
    ),
    formerNames: packFormerNames(name, listedNames),
  };
}
