/*
 * Reads rows of films as items with a single version and joins those of one title into a film with
 * several. Both steps use the same type, so a film that stands alone and a joined one look alike
 * to callers. The raw name is kept through reading because the grouping key is made from it, not
 * from the cleaned name.
 */
import { movieGroupingKey } from '../../text/grouping_keys.ts';
import { titleVariantOf } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row, readTmdbId } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import type { VodMovie } from './records.ts';
import { catalogIdOfRow, firstTextOf, isYes, ratingOf } from './row_facts.ts';
import {
  categoryIdsOf,
  factOf,
  firstFactOf,
  highestRatingOf,
  joinTitles,
  type TitleVersions,
} from './title_versions.ts';

/**
 * One shared empty list for films read from a row; categoryId already holds their category.
 */
const NO_FURTHER_CATEGORIES: readonly string[] = [];

/** A film with one version; null for a row that names no stream. */
export function readFilmRow(row: Row): VodMovie | null {
  const streamId = catalogIdOfRow(row.stream_id);
  if (streamId === null) return null;
  const rawName = nonEmptyText(row.name) ?? '';
  // The item stores null for "mp4", the default, while its resolution keeps the extension written
  // out. A rating of zero is likewise stored as null.
  const containerExtension = nonEmptyText(row.container_extension) ?? 'mp4';
  const { quality, isBackup, qualityKnown } = titleVariantOf(rawName);
  return {
    streamId,
    name: cleanStreamTitle(rawName),
    displayName: null,
    logo: nonEmptyText(row.stream_icon),
    backdropUrl: firstTextOf(row.backdrop_path),
    categoryId: nonEmptyText(row.category_id),
    categoryIds: NO_FURTHER_CATEGORIES,
    rating: ratingOf(row) || null,
    added: nonEmptyText(row.added),
    isAdult: isYes(row.is_adult),
    containerExtension: containerExtension === 'mp4' ? null : containerExtension,
    tmdbId: readTmdbId(row),
    rawName,
    rawNames: [rawName],
    resolutions: [{ streamId, quality, label: '', rank: 0, isBackup, containerExtension, qualityKnown }],
  };
}

/** One film for each title, with its streams as versions. */
export const joinFilms = (films: readonly VodMovie[]): VodMovie[] =>
  joinTitles(
    films,
    ({ rawName }) => movieGroupingKey(rawName),
    ({ streamId }) => streamId,
    joinVersions,
  );

/**
 * Expects films fresh from readFilmRow: just the first raw name and resolution of each version are
 * taken, so further ones of a joined film would be lost.
 */
function joinVersions(title: TitleVersions<VodMovie>): VodMovie {
  const { listed, versions } = title;
  const categoryIds = categoryIdsOf(listed);
  // What is not overridden, such as the stream id, name and extension, comes from the first
  // version. The category comes from the first listed film instead, and the list of categories
  // stays empty unless there are at least two.
  return {
    ...versions[0]!,
    logo: factOf(title, ({ logo }) => logo),
    backdropUrl: factOf(title, ({ backdropUrl }) => backdropUrl),
    categoryId: listed[0]!.categoryId,
    categoryIds: categoryIds.length > 1 ? categoryIds : [],
    rating: highestRatingOf(listed),
    // Times of providers are texts of one length.
    added: listed.reduce<string | null>(
      (latest, { added }) => (latest === null || (added !== null && added > latest) ? added : latest),
      null,
    ),
    isAdult: listed.some(({ isAdult }) => isAdult),
    tmdbId: firstFactOf(listed, ({ tmdbId }) => tmdbId),
    rawNames: versions.map(({ rawNames }) => rawNames[0]!),
    resolutions: versions.map(({ resolutions }) => resolutions[0]!),
  };
}
