/*
 * Reads rows of series as items with a single version and joins those of one title, as is done for
 * films. The id of a series takes the place of the stream id, and more descriptive fields are
 * carried along. Joining fills these fields from the title as a whole, so the joined item is not
 * just a copy of its first version.
 */
import { stripVariantTags } from '../../text/grouping_keys.ts';
import { titleVariantOf } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row, readTmdbId } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import type { SeriesItem } from './records.ts';
import { catalogIdOfRow, firstTextOf, ratingOf } from './row_facts.ts';
import {
  categoryIdsOf,
  factOf,
  firstFactOf,
  highestRatingOf,
  joinTitles,
  type TitleVersions,
} from './title_versions.ts';

/** A series with one version; null for a row that names none. */
export function readSeriesRow(row: Row): SeriesItem | null {
  const seriesId = catalogIdOfRow(row.series_id);
  // Without an id the series could not be told from others or opened, so the row is dropped; a
  // missing name merely becomes an empty text.
  if (seriesId === null) return null;
  const rawName = nonEmptyText(row.name) ?? '';
  // Unlike a film, a series lists its category even when it has just one, and joinVersions keeps
  // it that way.
  const categoryId = nonEmptyText(row.category_id);
  return {
    seriesId,
    name: cleanStreamTitle(rawName),
    cover: nonEmptyText(row.cover),
    backdropUrl: firstTextOf(row.backdrop_path),
    plot: nonEmptyText(row.plot),
    cast: nonEmptyText(row.cast),
    director: nonEmptyText(row.director),
    genre: nonEmptyText(row.genre),
    releaseDate: nonEmptyText(row.releaseDate),
    rating: ratingOf(row) || null,
    categoryId,
    categoryIds: categoryId === null ? [] : [categoryId],
    lastModified: nonEmptyText(row.last_modified),
    episodeRunTime: nonEmptyText(row.episode_run_time),
    tmdbId: readTmdbId(row),
    rawName,
    rawNames: [rawName],
    resolutions: [{ seriesId, ...titleVariantOf(rawName) }],
  };
}

/** One series for each title: those of one name that TMDB id or year tell apart stay two. */
export const joinSeries = (series: readonly SeriesItem[]): SeriesItem[] =>
  joinTitles(
    series,
    ({ rawName }) => stripVariantTags(rawName),
    ({ seriesId }) => seriesId,
    joinVersions,
  );

/**
 * Expects series fresh from readSeriesRow, with one raw name and one resolution each.
 */
function joinVersions(title: TitleVersions<SeriesItem>): SeriesItem {
  const { listed, versions } = title;
  // The spread must come first, so that the joined facts replace those of the first version; its
  // seriesId, name and rawName remain. Both rawNames and resolutions are made from versions in the
  // same order, so equal positions belong to the same version.
  return {
    ...versions[0]!,
    cover: factOf(title, ({ cover }) => cover),
    backdropUrl: factOf(title, ({ backdropUrl }) => backdropUrl),
    plot: factOf(title, ({ plot }) => plot),
    cast: factOf(title, ({ cast }) => cast),
    director: factOf(title, ({ director }) => director),
    genre: factOf(title, ({ genre }) => genre),
    releaseDate: factOf(title, ({ releaseDate }) => releaseDate),
    rating: highestRatingOf(listed),
    categoryId: listed[0]!.categoryId,
    categoryIds: categoryIdsOf(listed),
    lastModified: factOf(title, ({ lastModified }) => lastModified),
    episodeRunTime: factOf(title, ({ episodeRunTime }) => episodeRunTime),
    tmdbId: firstFactOf(listed, ({ tmdbId }) => tmdbId),
    rawNames: versions.map(({ rawNames }) => rawNames[0]!),
    resolutions: versions.map(({ resolutions }) => resolutions[0]!),
  };
}
