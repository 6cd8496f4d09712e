import { movieGroupingKey, titleGroupKeys } from '../../text/grouping_keys.ts';
import { byRankDescending, type NamedVariant, titleVariantOf } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row, readTmdbId } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import { yearTextOf } from '../../text/title_years.ts';
import type { VodMovie } from './records.ts';
import { catalogIdOfRow, firstTextOf, isYes, ratingOf } from './row_facts.ts';

interface VodVariantDraft extends NamedVariant {
  streamId: number;
  rawName: string;
  row: Row;
}
interface VodStreamGroup {
  categoryId: string | null;
  categoryIds: Set<string>;
  variants: VodVariantDraft[];
  logo: string | null;
  backdropUrl: string | null;
  rating: number;
  added: string | null;
  isAdult: boolean;
  tmdbId: number | null;
}

/** Providers list a film once for each quality and backup. Here each title is one film, in the order of the list. */
export function groupVodStreams(rows: readonly Row[]): VodMovie[] {
  const streams = rows.flatMap((row) => {
    const streamId = catalogIdOfRow(row.stream_id);
    if (streamId === null) return [];
    const rawName = nonEmptyText(row.name) ?? '';
    return {
      row,
      streamId,
      rawName,
      titleKey: movieGroupingKey(rawName),
      year: yearTextOf(rawName),
      tmdbId: readTmdbId(row),
    };
  });
  const keys = titleGroupKeys(streams);
  const groups = new Map<string, VodStreamGroup>();
  const groupOfStream = new Map<number, VodStreamGroup>();
  streams.forEach(({ row, streamId, rawName, tmdbId }, i) => {
    let group = groups.get(keys[i]!);
    if (!group) {
      group = openGroup(row);
      groups.set(keys[i]!, group);
    }
    addFacts(group, row, tmdbId);
    // A stream that stands in several categories is one version all the same.
    if (groupOfStream.get(streamId) === group) return;
    groupOfStream.set(streamId, group);
    group.variants.push({ ...titleVariantOf(rawName), streamId, rawName, row });
  });
  return [...groups.values()].map(toMovie);
}

const openGroup = (row: Row): VodStreamGroup => ({
  categoryId: nonEmptyText(row.category_id),
  categoryIds: new Set(),
  variants: [],
  logo: null,
  backdropUrl: null,
  rating: 0,
  added: null,
  isAdult: false,
  tmdbId: null,
});

function addFacts(group: VodStreamGroup, row: Row, tmdbId: number | null) {
  const categoryId = nonEmptyText(row.category_id);
  if (categoryId !== null) group.categoryIds.add(categoryId);
  const added = nonEmptyText(row.added);
  if (added !== null && (group.added === null || added > group.added)) group.added = added;
  group.tmdbId ??= tmdbId;
  group.rating = Math.max(group.rating, ratingOf(row));
  group.isAdult ||= isYes(row.is_adult);
  group.logo ??= nonEmptyText(row.stream_icon);
  group.backdropUrl ??= firstTextOf(row.backdrop_path);
}

function toMovie({ variants, logo, backdropUrl, categoryIds, ...group }: VodStreamGroup): VodMovie {
  const ranked = variants.sort(byRankDescending);
  const best = ranked[0]!;
  const container = containerOf(best.row);
  return {
    streamId: best.streamId,
    name: cleanStreamTitle(best.rawName),
    displayName: null,
    logo: nonEmptyText(best.row.stream_icon) ?? logo,
    backdropUrl: firstTextOf(best.row.backdrop_path) ?? backdropUrl,
    categoryId: group.categoryId,
    categoryIds: categoryIds.size > 1 ? [...categoryIds] : [],
    rating: group.rating || null,
    added: group.added,
    isAdult: group.isAdult,
    containerExtension: container === 'mp4' ? null : container,
    tmdbId: group.tmdbId,
    rawName: best.rawName,
    rawNames: ranked.map(({ rawName }) => rawName),
    resolutions: ranked.map(({ streamId, quality, isBackup, row, qualityKnown }) => ({
      streamId,
      quality,
      label: '',
      rank: 0,
      isBackup,
      containerExtension: containerOf(row),
      qualityKnown,
    })),
  };
}

const containerOf = (row: Row) => nonEmptyText(row.container_extension) ?? 'mp4';
