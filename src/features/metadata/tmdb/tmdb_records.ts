import {
  isObject,
  objectsOf,
  type Row,
  realOf,
  textOf,
  textsOf,
  wholeNumberOf,
  yearOf,
} from '#core/read_values.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import type { CreditPerson } from '#provider/catalogue/series_detail.ts';
import type { KnownFilm } from '#text/identify_title.ts';
import type { TranslatedTitle } from '#text/translated_titles.ts';
import type { IdSource } from '../artwork/title_identities.ts';
import { backendTitle } from '../records/backend_title.ts';
import type { MediaItem } from '../records/media_item.ts';
import { type ReaderContext, unknownTitle } from '../records/reader_context.ts';
import { titleKindOf, tmdbLookupId } from '../records/title_kind.ts';

const MOST_CAST = 20;
const MOST_SIMILAR = 20;

/** What TMDB calls a title in all languages. */
export interface TmdbNames {
  readonly year: number | null;
  readonly originalTitle: string | null;
  readonly translations: readonly TranslatedTitle[];
}

export interface TmdbCastResult {
  readonly tmdbId: number;
  readonly cast: readonly CreditPerson[];
  /** How sure the id is that was found by a name. */
  readonly source?: IdSource;
}

/** The entries of a TMDB list that have a usable id. */
export const entriesOf = (value: unknown) =>
  objectsOf(value).filter((row): row is Row & { id: number } => Number.isInteger(row.id));

export const titleOf = (row: Row) => textOf(row.title) ?? textOf(row.name);
export const originalTitleOf = (row: Row) => textOf(row.original_title) ?? textOf(row.original_name);
export const releaseDateOf = (row: Row) => textOf(row.release_date) ?? textOf(row.first_air_date);

export const readNames = (details: Row): TmdbNames => ({
  year: yearOf(releaseDateOf(details)),
  originalTitle: originalTitleOf(details),
  translations: objectsOf(isObject(details.translations) && details.translations.translations).flatMap(
    ({ iso_639_1, data }) => {
      const title = isObject(data) && titleOf(data);
      return typeof iso_639_1 === 'string' && title ? [{ language: iso_639_1, title }] : [];
    },
  ),
});

/** What a search has found, without adult titles and those without a name. */
export const readSearchResults = (page: Row) =>
  entriesOf(page.results).flatMap((row) => {
    const title = titleOf(row);
    if (!title || row.adult === true) return [];
    return {
      id: row.id,
      title,
      originalTitle: originalTitleOf(row),
      language: textOf(row.original_language),
      year: yearOf(releaseDateOf(row)),
      countries: textsOf(row.origin_country),
      votes: wholeNumberOf(row.vote_count) ?? 0,
    } satisfies KnownFilm & { id: number };
  });

/** A film or series of one of TMDB's lists. */
export interface TmdbListItem extends KnownTitle {
  readonly tmdbId: number;
  readonly originalTitle: string | null;
  readonly rating: number | null;
}

const readListItem = (
  row: Row & { readonly id: number },
  kind: TitleKind,
  { artworkUrls }: ReaderContext,
): TmdbListItem => ({
  kind,
  tmdbId: row.id,
  title: titleOf(row) ?? '',
  originalTitle: originalTitleOf(row),
  year: yearOf(releaseDateOf(row)),
  posterUrl: artworkUrls.tmdb(row.poster_path, 'w342'),
  backdropUrl: artworkUrls.tmdb(row.backdrop_path, 'w1280'),
  rating: realOf(row.vote_average),
});

/** What a search among all kinds has found. People are left out. */
export const readFoundTitles = (page: Row, context: ReaderContext) =>
  entriesOf(page.results)
    .filter((row) => titleOf(row) && row.adult !== true && /^(movie|tv)$/.test(String(row.media_type)))
    .map((row) => readListItem(row, titleKindOf(row.media_type), context));

/** Rows show wide pictures, so titles without a backdrop are left out. */
export const readListItems = (page: Row, kind: TitleKind, context: ReaderContext) =>
  entriesOf(page.results)
    .filter((row) => textOf(row.backdrop_path))
    .map((row) => readListItem(row, kind, context));

export const readCast = (credits: Row, { artworkUrls }: ReaderContext) =>
  entriesOf(credits.cast)
    .slice(0, MOST_CAST)
    .flatMap(({ id, name, roles, character, profile_path }): CreditPerson[] => {
      if (typeof name !== 'string') return [];
      const played = textOf(objectsOf(roles)[0]?.character ?? character);
      return [
        { id, name, character: played, profileUrl: artworkUrls.tmdb(profile_path, 'w185'), gender: null },
      ];
    });

/** Reads a title's details, with or without its credits, or one entry of a list. */
export function mediaItemFromTmdbDetails(
  details: Row & { readonly id: number },
  kind: TitleKind,
  context: ReaderContext,
): MediaItem {
  const credits = isObject(details.credits) ? details.credits : {};
  const director =
    objectsOf(credits.crew).find(({ job }) => job === 'Director') ?? objectsOf(details.created_by)[0];
  const [episodeRuntime] = Array.isArray(details.episode_run_time) ? details.episode_run_time : [];
  const releaseDate = releaseDateOf(details);
  return {
    ...backendTitle({
      id: tmdbLookupId(details.id),
      kind,
      tmdbId: details.id,
      title: titleOf(details) || unknownTitle(context),
      year: yearOf(releaseDate),
      releaseDate,
      rating: realOf(details.vote_average),
      genres: textsOf(objectsOf(details.genres).map(({ name }) => name)),
      posterUrl: context.artworkUrls.tmdb(details.poster_path, 'w500'),
      backdropUrl: context.artworkUrls.tmdb(details.backdrop_path, 'w1280'),
      overview: textOf(details.overview),
    }),
    runtime: wholeNumberOf(details.runtime ?? episodeRuntime),
    director: textOf(director?.name),
    cast: readCast(credits, context),
    trailerUrl: null,
    isChecking: false,
    availablePlaylists: [],
    streamUrl: null,
    streamName: null,
  };
}

export const mediaItemFromTmdbResults = (
  results: unknown,
  ownTmdbId: number,
  kind: TitleKind,
  context: ReaderContext,
) =>
  entriesOf(results)
    .filter((row) => row.id !== ownTmdbId && row.adult !== true && titleOf(row) && textOf(row.poster_path))
    .slice(0, MOST_SIMILAR)
    .map((row) => mediaItemFromTmdbDetails(row, kind, context));
