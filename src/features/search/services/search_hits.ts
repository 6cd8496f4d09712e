import { type CatalogueTitle, idOfTitle, isSeriesItem, nameOfTitle } from '#features/catalogue';
import type { Film, LiveChannel, Series } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { titleMatchKey } from '#text/title_keys.ts';
import type { ListedByOtherName } from './other_names.ts';
import { readQuery, scoreLabelMatch, searchLabel } from './search_text.ts';

/** A film, series or channel of the active playlist that a query has found. */
export type SmartSearchItem = {
  readonly id: number;
  readonly title: string;
  readonly image: string | null;
} & (
  | { readonly kind: 'movies'; readonly item: Film }
  | { readonly kind: 'series'; readonly item: Series }
  | { readonly kind: 'channels'; readonly item: LiveChannel }
);

export type LocalSearchResults = Readonly<Record<SmartSearchItem['kind'], readonly SmartSearchItem[]>>;

export const NO_RESULTS: LocalSearchResults = { movies: [], series: [], channels: [] };

export const hitCount = ({ movies, series, channels }: LocalSearchResults) =>
  movies.length + series.length + channels.length;

export const movieHit = (item: Film): SmartSearchItem => ({
  kind: 'movies',
  id: idOfTitle(item),
  title: nameOfTitle(item),
  image: item.logo,
  item,
});
export const seriesHit = (item: Series): SmartSearchItem => ({
  kind: 'series',
  id: idOfTitle(item),
  title: nameOfTitle(item),
  image: item.cover,
  item,
});
export const channelHit = (item: LiveChannel): SmartSearchItem => ({
  kind: 'channels',
  id: item.streamId,
  title: channelDisplayName(item),
  image: item.logo,
  item,
});

/** Adds titles that the query has found by another name. The best match stays first. */
export function withOtherNames(
  results: LocalSearchResults,
  listed: readonly ListedByOtherName[],
  query: string,
): LocalSearchResults {
  if (listed.length === 0) return results;
  const wanted = readQuery(query);
  const namesOf = new Map(listed.map(({ entry, names }) => [entry, names]));
  const scoreOf = ({ item, title }: SmartSearchItem) => {
    const names = [title, ...(namesOf.get(item as CatalogueTitle) ?? [])];
    return Math.max(...names.map((name) => scoreLabelMatch(wanted, searchLabel(name))));
  };
  const merged = (hits: readonly SmartSearchItem[], found: readonly SmartSearchItem[]) => {
    const added = found.filter(({ id }) => !hits.some((hit) => hit.id === id));
    const scored = [...hits, ...added].map((hit) => ({ hit, score: scoreOf(hit) }));
    return scored.sort((a, b) => b.score - a.score).map(({ hit }) => hit);
  };
  const entries = listed.map(({ entry }) => entry);
  return {
    ...results,
    movies: merged(
      results.movies,
      entries.flatMap((entry) => (isSeriesItem(entry) ? [] : movieHit(entry))),
    ),
    series: merged(
      results.series,
      entries.flatMap((entry) => (isSeriesItem(entry) ? seriesHit(entry) : [])),
    ),
  };
}

/** The first hit whose title is the query, or begins with its words. */
export function findNamedHit(hits: readonly SmartSearchItem[], query: string) {
  const key = titleMatchKey(query);
  if (key.length < 3) return undefined;
  return hits.find(({ title }) => `${titleMatchKey(title)} `.startsWith(`${key} `));
}

export const phoneBestMatch = ({ movies, series }: LocalSearchResults, query: string) =>
  findNamedHit([...movies.slice(0, 3), ...series.slice(0, 3)], query);

/** A television always leads with a hit, so that Down and OK open something. */
export const tvBestMatch = ({ movies, series, channels }: LocalSearchResults, query: string) =>
  findNamedHit([...series, ...movies, ...channels], query) ?? movies[0] ?? series[0] ?? channels[0];
