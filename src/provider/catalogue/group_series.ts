/*
 * Turns provider rows into series and folds the rows of one title into a single series with
 * several versions. `readSeriesRow` makes a one-version series of a row; `joinSeries` later gets
 * the whole list, reads the raw names again and lets `TitleRows` decide which places form one
 * title. A place indexes `series`, `names` and `keys` alike, so the three arrays must stay
 * parallel. A title of a single place passes through as it is, the others go through
 * `joinVersions`.
 */
import { type Row, textOf } from '#core/read_values.ts';
import { tellNamesakesApart } from '#text/namesakes.ts';
import { namedVersionOf } from '#text/quality_labels.ts';
import { categoryIdsOfRow, readTmdbId } from '#text/row_values.ts';
import { groupingKey, qualifierOf, readTitleName, shownName } from '#text/title_names.ts';
import { TitleRows } from '#text/title_rows.ts';
import { parseYearLoose } from '#text/title_years.ts';
import type { Series } from './records.ts';
import { catalogueIdOfRow, describedOf, firstTextOf, ratingOf } from './row_facts.ts';
import {
  bestFirst,
  factOf,
  firstFactOf,
  highestRatingOf,
  joinCategories,
  ownCategories,
} from './title_versions.ts';

/** A series with one version; null for a row that names none. */
export function readSeriesRow(row: Row): Series | null {
  const id = catalogueIdOfRow(row.series_id);
  if (id === null) return null;
  // Only the id is required: a row whose name cannot be read as text goes on with an empty name.
  const rawName = textOf(row.name) ?? '';
  const name = readTitleName(rawName);
  const categoryIds = categoryIdsOfRow(row);
  // A rating of 0 becomes null through `||`. `rawNames` and `versions` start with exactly one
  // entry, which `joinVersions` relies on when it takes index 0.
  return {
    kind: 'series',
    id,
    name: shownName(name),
    posterUrl: textOf(row.cover),
    backdropUrl: firstTextOf(row.backdrop_path),
    plot: describedOf(row.plot),
    cast: describedOf(row.cast),
    director: describedOf(row.director),
    genre: describedOf(row.genre),
    releaseDate: describedOf(row.releaseDate),
    rating: ratingOf(row) || null,
    categoryId: categoryIds[0] ?? null,
    categoryIds,
    addedAt: textOf(row.last_modified),
    episodeRunTime: textOf(row.episode_run_time),
    tmdbId: readTmdbId(row),
    rawName,
    rawNames: [rawName],
    versions: [{ id, ...namedVersionOf(name) }],
  };
}

/** Groups series by title. Two of the same name stay apart when their TMDB ids or years differ. */
export function joinSeries(series: readonly Series[]): Series[] {
  const names = series.map(({ rawName }) => readTitleName(rawName ?? ''));
  const keys = names.map(groupingKey);
  const rows = new TitleRows('series', (place) => keys[place]!);
  for (const key of keys) rows.add(key);
  const seriesAt = (place: number) => series[place]!;
  const titles = rows
    .titles((place) => {
      const name = names[place]!;
      return { year: name.year, qualifier: qualifierOf(name), tmdbId: seriesAt(place).tmdbId };
    })
    .map((title) => (typeof title === 'number' ? seriesAt(title) : joinVersions(title.map(seriesAt))));
  // The year in the raw name wins, and the release date counts only where the name has none. A
  // joined title is judged by the raw name of its best version.
  return tellNamesakesApart(titles, ({ rawName, releaseDate }) => {
    const { year, country } = readTitleName(rawName ?? '');
    return { year: year ?? parseYearLoose(releaseDate), country };
  });
}

function joinVersions(listed: readonly Series[]): Series {
  // `listed` keeps the provider's order, `versions` is a second list with the best first; the
  // category order comes from the former.
  const versions = bestFirst(listed, ({ versions }) => versions[0]!);
  const title = { listed, versions };
  const categoryIds = joinCategories(listed);
  const ownOf = ownCategories(title, categoryIds);
  // The spread gives the id, name and raw name of the best version, and the fields below replace
  // its other facts. Joining "Harbour HD" with "Harbour FHD" keeps the id of the FHD row, while
  // its empty cover gives way to that of the HD row.
  return {
    ...versions[0]!,
    posterUrl: factOf(title, ({ posterUrl }) => posterUrl),
    backdropUrl: factOf(title, ({ backdropUrl }) => backdropUrl),
    plot: factOf(title, ({ plot }) => plot),
    cast: factOf(title, ({ cast }) => cast),
    director: factOf(title, ({ director }) => director),
    genre: factOf(title, ({ genre }) => genre),
    releaseDate: factOf(title, ({ releaseDate }) => releaseDate),
    rating: highestRatingOf(listed),
    categoryId: categoryIds[0] ?? null,
    categoryIds,
    addedAt: factOf(title, ({ addedAt }) => addedAt),
    episodeRunTime: factOf(title, ({ episodeRunTime }) => episodeRunTime),
    tmdbId: firstFactOf(listed, ({ tmdbId }) => tmdbId),
    rawNames: versions.map(({ rawNames }) => rawNames[0]!),
    versions: versions.map((each) => {
      // A version without its own list is read by `categoryIdsOfVersion` as being in all
      // categories of the title.
      const [version, categoryIds] = [each.versions[0]!, ownOf(each)];
      return categoryIds ? { ...version, categoryIds } : version;
    }),
  };
}
