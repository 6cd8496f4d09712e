import { type CatalogueTitle, nameOfTitle } from '#features/catalogue';
import type { Film, LiveChannel, Series } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import { type SearchQuery, scoreLabelMatch, searchLabel } from '#text/search_text.ts';
import { titleMatchKey } from '#text/title_keys.ts';

/** A film, series or channel of the active playlist that a query has found. */
export type SmartSearchItem = {
  readonly id: number;
  /** The playlist's name. Screens draw what `useShownHit` says. */
  readonly title: string;
  /** Everything that the title is called, as far as it is known. */
  readonly names: readonly string[];
  readonly image: string | null;
} & (
  | { readonly kind: 'movie'; readonly item: Film }
  | { readonly kind: 'series'; readonly item: Series }
  | { readonly kind: 'channel'; readonly item: LiveChannel }
);

export const keyOfHit = ({ kind, id }: Pick<SmartSearchItem, 'kind' | 'id'>) => `${kind} ${id}`;

export type LocalSearchResults = Readonly<
  Record<'movies' | 'series' | 'channels', readonly SmartSearchItem[]>
>;

export const NO_RESULTS: LocalSearchResults = { movies: [], series: [], channels: [] };

export const hitCount = ({ movies, series, channels }: LocalSearchResults) =>
  movies.length + series.length + channels.length;

/** "Seven" also finds channels called "24/7", which nobody means by it. */
export const isNamedByChannels = ({ channels }: LocalSearchResults, text: string) => {
  const query = comparableWords(text);
  return channels.some(({ names }) => names.some((name) => hasWords(comparableWords(name), query)));
};

/** `others` are names that the playlist does not have. */
export function titleHit(item: CatalogueTitle, others: readonly string[] = []): SmartSearchItem {
  const title = nameOfTitle(item);
  const hit = { id: item.id, title, names: [...new Set([title, ...others])] };
  return item.kind === 'series'
    ? { ...hit, kind: 'series', image: item.posterUrl, item }
    : { ...hit, kind: 'movie', image: item.posterUrl, item };
}

export function channelHit(item: LiveChannel): SmartSearchItem {
  const title = channelDisplayName(item);
  return { kind: 'channel', id: item.streamId, title, names: [title], image: item.logo, item };
}

/** A title that a query has found, with the names that the playlist does not have. */
export interface FoundEntry {
  readonly entry: CatalogueTitle;
  readonly names: readonly string[];
}

/** One hit for each title, the best match first. `viewersCopyOf` picks among the languages of a title. */
export function rankTitles(
  found: readonly FoundEntry[],
  query: SearchQuery,
  viewersCopyOf: (entry: CatalogueTitle) => CatalogueTitle,
) {
  const titles = new Map<string, { entry: CatalogueTitle; names: string[]; score: number }>();
  for (const { entry, names } of found) {
    const copy = viewersCopyOf(entry);
    const key = `${copy.kind} ${copy.id}`;
    const known = titles.get(key) ?? { entry: copy, names: [], score: 0 };
    const score = Math.max(
      known.score,
      scoreLabelMatch(query, searchLabel(nameOfTitle(entry), entry.rawNames.join(' '))),
      ...names.map((name) => behindListedNames(scoreLabelMatch(query, searchLabel(name)))),
    );
    titles.set(key, {
      // Film data may have found the TMDB id that the list lacks.
      entry: known.entry.tmdbId ? known.entry : copy,
      names: [...known.names, nameOfTitle(entry), ...names],
      score,
    });
  }
  const hits = [...titles.values()]
    .sort((a, b) => b.score - a.score)
    .map(({ entry, names }) => titleHit(entry, names));
  return {
    movies: hits.filter(({ kind }) => kind === 'movie'),
    series: hits.filter(({ kind }) => kind === 'series'),
  };
}

/**
 * Film data finds its names seconds later. Among equally good matches they come last, so that no title moves
 * while the viewer reaches for it.
 */
const behindListedNames = (score: number) => Math.floor(score / 100) * 100 + (score % 100) / 100;

/** The first hit whose title is the query, else the first one that begins with its words. */
export function findNamedHit(hits: readonly SmartSearchItem[], query: string) {
  const key = titleMatchKey(query);
  if (key.length < 3) return undefined;
  return (
    hits.find(({ names }) => names.some((name) => titleMatchKey(name) === key)) ??
    hits.find(({ names }) => names.some((name) => titleMatchKey(name).startsWith(`${key} `)))
  );
}

/**
 * Whether a title's name begins with the text, however much that reads like a wish. The
 * last word may be half typed.
 */
export function beginsNameOfHit({ movies, series }: LocalSearchResults, text: string) {
  const key = titleMatchKey(text);
  return (
    key !== '' &&
    [...movies, ...series].some(({ names }) => names.some((name) => titleMatchKey(name).startsWith(key)))
  );
}

export const phoneBestMatch = ({ movies, series }: LocalSearchResults, query: string) =>
  findNamedHit([...movies.slice(0, 3), ...series.slice(0, 3)], query);

/** A television always leads with a hit, so that Down and OK open something. */
export const tvBestMatch = ({ movies, series, channels }: LocalSearchResults, query: string) =>
  findNamedHit([...series, ...movies, ...channels], query) ?? movies[0] ?? series[0] ?? channels[0];
