import type { TitleKind } from '#core/titles.ts';
import type { Row } from '#text/row_values.ts';
import { groupingKey, readTitleName } from '#text/title_names.ts';
import { groupRows } from './group_rows.ts';
import { categoryIdsOf, categoryIdsOfVersion } from './item_categories.ts';
import type { CatalogueItems, Film, Series } from './records.ts';
import { SentRows } from './sent_rows.ts';

type Title = CatalogueItems[TitleKind];
type TitleRow = Row & {
  readonly id: number;
  /** As the provider writes it. */
  readonly name: string;
  readonly category_ids: readonly string[];
};

/**
 * Adds titles that a provider lists page by page, and groups them with those held as if all their
 * rows had come in one list. The record that came last counts, because a provider corrects names and
 * gives numbers to other titles. `sent` tells which of the held rows are gone.
 */
export function withNewTitles<Kind extends TitleKind>(
  kind: Kind,
  held: readonly CatalogueItems[Kind][],
  fresh: readonly CatalogueItems[Kind][],
  sent = new SentRows(),
): CatalogueItems[Kind][] {
  const newRows = new Map<number, { title: Title; row: TitleRow }>();
  for (const title of fresh) for (const row of rowsOf(title)) newRows.set(row.id, { title, row });
  const keys = new Set(fresh.map(keyOf));
  const isAffected = (title: Title) =>
    keys.has(keyOf(title)) ||
    title.versions.some(
      (version) => newRows.has(version.id) || sent.hasLeft(version.id, categoryIdsOfVersion(title, version)),
    );

  const titles: (CatalogueItems[Kind] | null)[] = [...held];
  const oldRows: { title: Title; row: TitleRow }[] = [];
  /** By the ids and the names of titles. */
  const placeOf = new Map<number | string, number>();
  for (const [place, title] of held.entries()) {
    if (!isAffected(title)) continue;
    titles[place] = null;
    const rows = rowsOf(title);
    for (const row of rows) oldRows.push({ title, row });
    for (const mark of [...rows.map(({ id }) => id), keyOf(title)])
      if (!placeOf.has(mark)) placeOf.set(mark, place);
  }

  const numberedAnew = Array.from(newRows.values(), ({ row }) => row).filter(({ id }) => !placeOf.has(id));
  const rows = oldRows.flatMap(({ title, row }) => {
    const newer = newRows.get(row.id);
    const category_ids = sent.stillIn(row.id, row.category_ids);
    if (newer) return isSame(title, newer.title) ? { ...newer.row, category_ids } : [];
    const successor = numberedAnew.find((other) => other.name === row.name && sent.isReplaced(row, other));
    if (successor) return { ...successor, category_ids: row.category_ids };
    return sent.isGone(row.id, row.category_ids) ? [] : { ...row, category_ids };
  });
  for (const title of groupRows(kind, [...rows, ...fresh.flatMap(rowsOf)])) {
    const place = [...title.versions.map(({ id }) => id), keyOf(title)]
      .map((mark) => placeOf.get(mark) ?? -1)
      .find((each) => titles[each] === null);
    if (place === undefined) titles.push(title);
    else titles[place] = title;
  }
  return titles.filter((title) => title !== null);
}

/** A film that was renamed keeps the time at which it was added. */
const isSame = (held: Title, fresh: Title) =>
  keyOf(held) === keyOf(fresh) || (held.addedAt !== null && held.addedAt === fresh.addedAt);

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

/** The rows of which a title was made, in the order of its categories. */
function rowsOf(title: Title): TitleRow[] {
  const { versions, rawNames, rawName, name } = title;
  const facts = title.kind === 'movie' ? factsOfFilm(title) : factsOfSeries(title);
  const rows = versions.map((version, at) => ({
    ...facts,
    ...('containerExtension' in version
      ? { stream_id: version.id, container_extension: version.containerExtension }
      : { series_id: version.id }),
    id: version.id,
    name: rawNames[at] ?? rawName ?? name,
    category_ids: categoryIdsOfVersion(title, version),
  }));
  const categories = categoryIdsOf(title);
  const placeOf = ({ category_ids: [first = ''] }: TitleRow) => categories.indexOf(first);
  return rows.length > 1 ? rows.sort((one, other) => placeOf(one) - placeOf(other)) : rows;
}

const factsOfFilm = ({ posterUrl, backdropUrl, rating, addedAt, isAdult, tmdbId }: Film): Row => ({
  stream_icon: posterUrl,
  backdrop_path: [backdropUrl],
  rating,
  added: addedAt,
  is_adult: isAdult,
  tmdb_id: tmdbId,
});

const factsOfSeries = (series: Series): Row => ({
  cover: series.posterUrl,
  backdrop_path: [series.backdropUrl],
  plot: series.plot,
  cast: series.cast,
  director: series.director,
  genre: series.genre,
  releaseDate: series.releaseDate,
  rating: series.rating,
  last_modified: series.addedAt,
  episode_run_time: series.episodeRunTime,
  tmdb_id: series.tmdbId,
});
