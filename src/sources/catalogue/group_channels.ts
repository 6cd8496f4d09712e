import { cleanChannelName } from '../../text/channel_names.ts';
import { stripVariantTags } from '../../text/grouping_keys.ts';
import { byRankDescending, liveVariantOf, type NamedVariant } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row } from '../../text/row_values.ts';
import { isSeparatorName } from '../../text/separator_names.ts';
import type { LiveChannel } from './records.ts';
import { catalogIdOfRow, isYes } from './row_facts.ts';

interface LiveVariantDraft extends NamedVariant {
  streamId: number;
  name: string;
  logo: string | null;
}
interface LiveChannelGroup {
  categoryId: string | null;
  categoryIds: Set<string>;
  variants: LiveVariantDraft[];
  epgChannelId: string | null;
  isAdult: boolean;
}

/** Providers list a channel once for each quality and backup, and head their sections with rows that are no channels. */
export function buildLiveChannels(rows: readonly Row[]): LiveChannel[] {
  const groups = new Map<string, LiveChannelGroup>();
  for (const row of rows) {
    const streamId = catalogIdOfRow(row.stream_id);
    const name = nonEmptyText(row.name) ?? 'Sans nom';
    if (streamId === null || isSeparatorName(name)) continue;
    const categoryId = nonEmptyText(row.category_id);
    const key = stripVariantTags(name);
    let group = groups.get(key);
    if (!group) {
      group = { categoryId, categoryIds: new Set(), variants: [], epgChannelId: null, isAdult: false };
      groups.set(key, group);
    }
    if (categoryId !== null) group.categoryIds.add(categoryId);
    group.epgChannelId ??= nonEmptyText(row.epg_channel_id);
    group.isAdult ||= isYes(row.is_adult);
    group.variants.push({ ...liveVariantOf(name), streamId, name, logo: nonEmptyText(row.stream_icon) });
  }
  return [...groups.values()].map(toChannel);
}

function toChannel({
  categoryId,
  categoryIds,
  variants,
  epgChannelId,
  isAdult,
}: LiveChannelGroup): LiveChannel {
  const qualities = new Set<string>();
  const kept = variants.sort(byRankDescending).filter(({ quality }) => {
    const isNew = !qualities.has(quality);
    qualities.add(quality);
    return isNew;
  });
  const best = kept[0]!;
  return {
    streamId: best.streamId,
    name: cleanChannelName(best.name),
    displayName: null,
    logo: best.logo,
    categoryId,
    categoryIds: [...categoryIds],
    epgChannelId,
    added: null,
    isAdult,
    resolutions: kept.map(({ streamId, quality, isBackup }) => ({
      streamId,
      quality,
      label: '',
      rank: 0,
      isBackup,
    })),
  };
}
