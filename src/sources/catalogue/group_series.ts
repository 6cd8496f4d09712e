import { stripVariantTags } from '../../text/grouping_keys.ts';
import { nonEmptyText, type Row } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import type { SeriesItem } from './records.ts';
import { firstTextOf } from './row_facts.ts';
import {
  categoryIdsOf,
  factOf,
  groupTitles,
  highestRatingOf,
  type TitleVersions,
  tmdbIdOf,
} from './title_versions.ts';

/** One series for each title: those of one name that TMDB id or year tell apart stay two. */
export const groupSeriesList = (rows: readonly Row[]): SeriesItem[] =>
  groupTitles(rows, 'series_id', stripVariantTags, toSeries);

function toSeries(title: TitleVersions): SeriesItem {
  const { rows, versions } = title;
  const { id, rawName } = versions[0]!;
  const text = (name: string) => factOf(title, (row) => nonEmptyText(row[name]));
  return {
    seriesId: id,
    name: cleanStreamTitle(rawName),
    cover: text('cover'),
    backdropUrl: factOf(title, (row) => firstTextOf(row.backdrop_path)),
    plot: text('plot'),
    cast: text('cast'),
    director: text('director'),
    genre: text('genre'),
    releaseDate: text('releaseDate'),
    rating: highestRatingOf(title),
    categoryId: nonEmptyText(rows[0]!.category_id),
    categoryIds: categoryIdsOf(title),
    lastModified: text('last_modified'),
    episodeRunTime: text('episode_run_time'),
    tmdbId: tmdbIdOf(title),
    rawName,
    rawNames: versions.map((version) => version.rawName),
    resolutions: versions.map(({ id, named }) => ({
      seriesId: id,
      quality: named.quality,
      isBackup: named.isBackup,
      qualityKnown: named.qualityKnown,
    })),
  };
}
