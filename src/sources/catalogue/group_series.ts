import { stripVariantTags, titleGroupKeys } from '../../text/grouping_keys.ts';
import { byRankDescending, type NamedVariant, titleVariantOf } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row, readTmdbId } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import { yearTextOf } from '../../text/title_years.ts';
import type { SeriesItem } from './records.ts';
import { catalogIdOfRow, firstTextOf, ratingOf } from './row_facts.ts';

interface SeriesVariantDraft extends NamedVariant {
  seriesId: number;
  rawName: string;
  row: Row;
}
interface SeriesGroup {
  variants: SeriesVariantDraft[];
  rows: Row[];
  tmdbId: number | null;
}

/** The same for series: those of one name that TMDB id or year tell apart stay two. */
export function groupSeriesList(rows: readonly Row[]): SeriesItem[] {
  const entries = rows.flatMap((row) => {
    const seriesId = catalogIdOfRow(row.series_id);
    if (seriesId === null) return [];
    const rawName = nonEmptyText(row.name) ?? '';
    return {
      row,
      seriesId,
      rawName,
      titleKey: stripVariantTags(rawName),
      year: yearTextOf(rawName),
      tmdbId: readTmdbId(row),
    };
  });
  const keys = titleGroupKeys(entries);
  const groups = new Map<string, SeriesGroup>();
  const groupOfSeries = new Map<number, SeriesGroup>();
  entries.forEach(({ row, seriesId, rawName, tmdbId }, i) => {
    let group = groups.get(keys[i]!);
    if (!group) {
      group = { variants: [], rows: [], tmdbId: null };
      groups.set(keys[i]!, group);
    }
    group.rows.push(row);
    group.tmdbId ??= tmdbId;
    if (groupOfSeries.get(seriesId) === group) return;
    groupOfSeries.set(seriesId, group);
    group.variants.push({ ...titleVariantOf(rawName), seriesId, rawName, row });
  });
  return [...groups.values()].map(toSeries);
}

function toSeries({ variants, rows, tmdbId }: SeriesGroup): SeriesItem {
  const ranked = variants.sort(byRankDescending);
  const best = ranked[0]!;
  /** What the best version does not tell, the first one that does. */
  const find = (read: (row: Row) => string | null) => {
    const own = read(best.row);
    if (own !== null) return own;
    for (const row of rows) {
      const other = read(row);
      if (other !== null) return other;
    }
    return null;
  };
  const text = (key: string) => find((row) => nonEmptyText(row[key]));
  return {
    seriesId: best.seriesId,
    name: cleanStreamTitle(best.rawName),
    cover: text('cover'),
    backdropUrl: find((row) => firstTextOf(row.backdrop_path)),
    plot: text('plot'),
    cast: text('cast'),
    director: text('director'),
    genre: text('genre'),
    releaseDate: text('releaseDate'),
    rating: rows.reduce((highest, row) => Math.max(highest, ratingOf(row)), 0) || null,
    categoryId: nonEmptyText(rows[0]!.category_id),
    categoryIds: [...new Set(rows.flatMap((row) => nonEmptyText(row.category_id) ?? []))],
    lastModified: text('last_modified'),
    episodeRunTime: text('episode_run_time'),
    tmdbId,
    rawName: best.rawName,
    rawNames: ranked.map(({ rawName }) => rawName),
    resolutions: ranked.map(({ seriesId, quality, isBackup, qualityKnown }) => ({
      seriesId,
      quality,
      isBackup,
      qualityKnown,
    })),
  };
}
