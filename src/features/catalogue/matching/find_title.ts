import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { catalogueIdOf, type PlaylistItem, type TitleKind } from '#core/titles.ts';
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import { placeholderFilm, placeholderSeries } from '#provider/catalogue/placeholders.ts';
import type { SeriesDetail } from '#provider/catalogue/series_detail.ts';
import { detailDurationSeconds, durationsAgree } from '#text/durations.ts';
import { isStillTitle } from '#text/same_title.ts';
import { isSameName } from '#text/title_keys.ts';
import { parseTitleYear, parseYearLoose } from '#text/title_years.ts';
import { hasEpisodes } from '../details/series_detail_sources.ts';
import { findEpisode, type WantedEpisode } from '../details/series_details.ts';
import type { FilmStore } from '../stores/film_store.ts';
import type { SeriesStore } from '../stores/series_store.ts';
import { type CatalogueTitle, nameOfTitle } from '../stores/title_index.ts';
import type { Titles } from '../stores/title_store.ts';
import {
  findTitleMatch,
  isOfYear,
  releaseYearOf,
  type TitleMatch,
  type TitleQuery,
  tmdbIdsConflict,
} from './title_match.ts';

/**
 * A title that is looked for in the active playlist, as a link, a bookmark or saved progress remembers it.
 */
export interface WantedTitle extends TitleQuery {
  readonly kind: TitleKind;
  /** The title in a playlist. Its id may belong to another title by now. */
  readonly item?: PlaylistItem | null | undefined;
  /** The playlist's own name, which is searched for first. */
  readonly listedName?: string | undefined;
  /**
   * Set when `kind` is certain, so that the id of a film is never looked for among the
   * series or the other way round.
   */
  readonly sameKindOnly?: boolean | undefined;
  /**
   * Set for what is the viewer's own: progress, next episodes, favourites, bookmarks and notifications. Only these
   * are found in hidden categories, too.
   */
  readonly isOwn?: boolean | undefined;
  /**
   * The running time of the film or of `episode`, if it was saved. It tells a renamed title from another one.
   */
  readonly durationMs?: number | undefined;
  /** The episode that was watched, whose number or id the series has to have. */
  readonly episode?: WantedEpisode | undefined;
  readonly posterUrl?: string | null | undefined;
  readonly backdropUrl?: string | null | undefined;
}

export type FoundTitle =
  | {
      readonly status: 'listed';
      readonly entry: CatalogueTitle;
      /** By what it was found: the id that it has in the playlist, its TMDB id or its name. */
      readonly method: 'item' | TitleMatch<CatalogueTitle>['method'];
    }
  /** The playlist does not have it, or only in hidden categories. */
  | { readonly status: 'missing' }
  /**
   * The catalogue is still indexed, or holds only part of the playlist. `id` may be
   * the title: `confirm` tells.
   */
  | { readonly status: 'unsure'; readonly id?: number | undefined };

export const entryOf = (found: FoundTitle) => (found.status === 'listed' ? found.entry : null);

interface Catalogue {
  readonly films: FilmStore;
  readonly series: SeriesStore;
}

/** The films or the series of the active playlist. */
export const titlesOf = <Films, Series>(
  { films, series }: { films: Films; series: Series },
  kind: TitleKind,
) => (kind === 'series' ? series : films);

export function findTitle(catalogue: Catalogue, given: WantedTitle): FoundTitle {
  const wanted = { ...given, year: given.year ?? parseTitleYear(given.title) };
  const titles: Titles = titlesOf(catalogue, wanted.kind);
  const id = (wanted.item && catalogueIdOf(wanted.item, catalogue.films.activePlaylistId)) || undefined;
  const isOffered = (entry: CatalogueTitle) => wanted.isOwn === true || titles.isVisible(entry);

  const held = id ? titles.byId(id) : null;
  const isSame = held && isStillTitle(savedTitle(wanted), { ...held, name: nameOfTitle(held) });
  const underId = isSame && isOffered(held) ? held : null;
  const match =
    underId && hasYearOf(underId, wanted) ? null : findTitleMatch(titles.lookups, wanted, isOffered);
  // TMDB knows the year that the link lacks, and it may be a remake's.
  if (match && !underId && !wanted.isOwn && needsYear(match, wanted)) return { status: 'unsure' };
  const found = match?.entry ?? underId;
  // The backend names any row of a title that the playlist has in several languages.
  const own = found && !wanted.isOwn ? titles.tileOf(found) : found;
  const entry = own ? withTmdbId(own, wanted.tmdbId) : id ? ofOtherKind(catalogue, wanted, id) : null;
  if (entry) return { status: 'listed', entry, method: match?.method ?? 'item' };
  return titles.canTellMissing ? { status: 'missing' } : { status: 'unsure', id: held ? undefined : id };
}

const savedTitle = ({ kind, title, tmdbId, year }: WantedTitle) => ({
  kind,
  name: title ?? '',
  tmdbId,
  year,
});

/** Many lists name no TMDB ids, and the title's page gets its facts by that id. */
export const withTmdbId = <Title extends CatalogueTitle>(entry: Title, tmdbId: number | null | undefined) =>
  entry.tmdbId || !tmdbId ? entry : { ...entry, tmdbId };

const needsYear = ({ entry, method }: TitleMatch<CatalogueTitle>, { tmdbId, title, year }: WantedTitle) =>
  method === 'title' && tmdbId && !year && releaseYearOf(entry, title ?? '') !== null;

const hasYearOf = (entry: CatalogueTitle, { title, tmdbId, year }: WantedTitle) =>
  Boolean(tmdbId && tmdbId === entry.tmdbId) || isOfYear(entry, title ?? '', year) !== false;

/**
 * Films and series are numbered apart, by providers and by TMDB, so across kinds
 * only the name proves anything.
 */
function ofOtherKind(catalogue: Catalogue, wanted: WantedTitle, id: number) {
  const { title, tmdbId, isOwn, sameKindOnly } = wanted;
  if (sameKindOnly || !title?.trim()) return null;
  const others: Titles = titlesOf(catalogue, wanted.kind === 'series' ? 'movie' : 'series');
  const entry = others.byId(id);
  const isSame = entry && !tmdbIdsConflict(entry.tmdbId, tmdbId) && isSameName(nameOfTitle(entry), title);
  return isSame && (isOwn || others.isVisible(entry)) && hasYearOf(entry, wanted) ? entry : null;
}

/**
 * Asks the provider which title has that id. One that the loaded catalogue lacks, as on a portal, gets a
 * stand-in entry. The answer is unsure when the provider says nothing.
 */
export async function confirmTitle(
  catalogue: Catalogue,
  id: number,
  wanted: WantedTitle,
): Promise<FoundTitle> {
  const titles: Titles = titlesOf(catalogue, wanted.kind);
  const translated = wanted.translations?.map(({ title }) => title) ?? [];
  const names = [wanted.title, wanted.originalTitle, ...translated].filter((name) => name?.trim());
  // Providers correct the dates of their series.
  const named = wanted.kind === 'series' ? { ...wanted, year: null } : wanted;
  const isCalledSo = ({ name: own, tmdbId, releaseDate }: Detail) => {
    const held = { kind: wanted.kind, name: own ?? '', tmdbId, releaseDate };
    return names.length === 0 || names.some((title) => isStillTitle(savedTitle({ ...named, title }), held));
  };
  // A series can be described before its episodes are known, and under another name only they tell.
  const isEnough = (each: Detail) => isCalledSo(each) || !wanted.episode || episodesOf(each) !== null;
  const detail = await firstNamed(titles.details(id), isEnough).catch(ignoreExpectedFailure);
  if (!detail) return { status: 'unsure', id };
  const hasLength = wanted.episode
    ? holdsEpisode(detail, wanted)
    : durationsAgree(wanted.durationMs ?? 0, detailDurationSeconds(detail));
  // Many films, and most episodes, are about as long as others, and providers correct their lengths. So a length only speaks
  // for a title that has another name.
  const year = wanted.year ?? parseTitleYear(wanted.title);
  const isOfYear = Boolean(year) && year === yearOfDetail(detail);
  const isRenamed = isOfYear && hasLength === true && !tmdbIdsConflict(detail.tmdbId, wanted.tmdbId);
  if (!isCalledSo(detail) && !isRenamed) return { status: 'missing' };
  const listed = titles.byId(id);
  if (listed) return { status: 'listed', entry: listed, method: 'item' };
  const facts = {
    title: wanted.title?.trim() ? wanted.title : (detail.name ?? ''),
    posterUrl: wanted.posterUrl ?? null,
    backdropUrl: wanted.backdropUrl ?? null,
    tmdbId: wanted.tmdbId || detail.tmdbId,
  };
  const entry = wanted.kind === 'series' ? placeholderSeries(id, facts) : placeholderFilm(id, facts);
  return entry ? { status: 'listed', entry, method: 'item' } : { status: 'missing' };
}

type Detail = FilmDetail | SeriesDetail;
const yearOfDetail = ({ name, releaseDate }: Detail) => parseTitleYear(name) ?? parseYearLoose(releaseDate);
const episodesOf = (detail: Detail) => ('episodesBySeason' in detail && hasEpisodes(detail) ? detail : null);

/** Returns the last one that has a name when none is enough. */
async function firstNamed(details: AsyncIterable<Detail>, isEnough: (detail: Detail) => boolean) {
  let named: Detail | null = null;
  for await (const detail of details) {
    if (detail.name) named = detail;
    if (named && isEnough(named)) break;
  }
  return named;
}

/**
 * True for a series with the episode's id, or with an episode of its number and length. Null proves nothing.
 */
function holdsEpisode(detail: Detail, { episode, durationMs = 0 }: WantedTitle) {
  const series = episodesOf(detail);
  if (!series || !episode) return null;
  if (findEpisode(series, episode, { strict: true })) return true;
  const twin = findEpisode(series, episode);
  return twin && durationsAgree(durationMs, detailDurationSeconds(twin)) ? true : null;
}
