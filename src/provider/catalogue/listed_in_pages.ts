import type { TitleKind } from '#core/titles.ts';
import type { Row } from '#text/row_values.ts';
import { groupingKey, readTitleName } from '#text/title_names.ts';
import { groupRows } from './group_rows.ts';
import type { CatalogueItems, Film, Series } from './records.ts';

type Title = CatalogueItems[TitleKind];

/**
 * Adds titles that a provider lists page by page, and groups them with those held as if all their
 * rows had come in one list. The record that came last counts, because a provider corrects names and
 * gives numbers to other titles.
 */
export function withNewTitles<Kind extends TitleKind>(
  kind: Kind,
  held: readonly CatalogueItems[Kind][],
  fresh: readonly CatalogueItems[Kind][],
): CatalogueItems[Kind][] {
  const newRows = new Map<unknown, { title: Title; row: Row }>();
  for (const title of fresh) for (const row of rowsOf(title)) newRows.set(idOf(row), { title, row });
  const keys = new Set(fresh.map(keyOf));
  const titles: (CatalogueItems[Kind] | null)[] = [...held];
  const placeOf = new Map<unknown, number>();
  const rows: Row[] = [];
  for (const [place, title] of held.entries()) {
    const own = rowsOf(title);
    if (!keys.has(keyOf(title)) && !own.some((row) => newRows.has(idOf(row)))) continue;
    titles[place] = null;
    for (const row of own) {
      if (!placeOf.has(idOf(row))) placeOf.set(idOf(row), place);
      const newer = newRows.get(idOf(row));
      if (!newer) rows.push(row);
      else if (isSame(title, newer.title)) rows.push({ ...newer.row, category_id: row.category_id });
    }
  }
  for (const title of fresh) rows.push(...rowsOf(title));
  for (const title of groupRows(kind, rows)) {
    const place = rowsOf(title)
      .map((row) => placeOf.get(idOf(row)) ?? -1)
      .find((each) => titles[each] === null);
    if (place === undefined) titles.push(title);
    else titles[place] = title;
  }
  return titles.filter((title) => title !== null);
}

const idOf = (row: Row) => row.stream_id ?? row.series_id;
const addedAt = (title: Title) => ('streamId' in title ? title.added : title.lastModified);

/** A film that was renamed keeps the time at which it was added. */
const isSame = (held: Title, fresh: Title) =>
  keyOf(held) === keyOf(fresh) || (addedAt(held) !== null && addedAt(held) === addedAt(fresh));

/** Reading the names of some thousand held titles again for each page would take 20 ms. */
const knownKeys = new WeakMap<Title, string>();
function keyOf(title: Title) {
  let key = knownKeys.get(title);
  if (key === undefined) {
    key = groupingKey(readTitleName(title.rawName ?? title.name));
    knownKeys.set(title, key);
  }
  return key;
}

/** The rows of which a title was made. A category that is no version's own goes to the first one. */
function rowsOf(title: Title): Row[] {
  const { categoryId, categoryIds, versions } = title;
  const rows = 'streamId' in title ? rowsOfFilm(title) : rowsOfSeries(title);
  const own = versions.map((version) => version.categoryId ?? categoryId);
  const first = Math.max(own.indexOf(categoryId), 0);
  const categories = new Set([...(categoryIds.length > 0 ? categoryIds : [categoryId]), ...own]);
  return [...categories].flatMap((category_id) => {
    const listed = rows.filter((_, at) => own[at] === category_id);
    return (listed.length > 0 ? listed : rows.slice(first, first + 1)).map((row) => ({
      ...row,
      category_id,
    }));
  });
}

function rowsOfFilm(film: Film): Row[] {
  const { name, rawName, rawNames, logo, backdropUrl, rating, added, isAdult, tmdbId } = film;
  return film.versions.map(({ streamId, containerExtension }, at) => ({
    stream_id: streamId,
    name: rawNames[at] ?? rawName ?? name,
    stream_icon: logo,
    backdrop_path: [backdropUrl],
    rating,
    added,
    is_adult: isAdult,
    tmdb_id: tmdbId,
    container_extension: containerExtension,
  }));
}

function rowsOfSeries(series: Series): Row[] {
  const { name, rawName, rawNames, cover, backdropUrl, plot, cast, director, genre, releaseDate } = series;
  const facts = { cover, backdrop_path: [backdropUrl], plot, cast, director, genre, releaseDate };
  return series.versions.map(({ seriesId }, at) => ({
    ...facts,
    series_id: seriesId,
    name: rawNames[at] ?? rawName ?? name,
    rating: series.rating,
    last_modified: series.lastModified,
    episode_run_time: series.episodeRunTime,
    tmdb_id: series.tmdbId,
  }));
}
