import type * as Api from '#api/index.ts';
import { toUtcDay } from '#core/days.ts';
import {
  dayOf,
  objectsOf,
  positiveIntOf,
  realOf,
  rowOf,
  textOf,
  textsOf,
  wholeNumberOf,
  yearOf,
} from '#core/read_values.ts';
import type { KnownTitle } from '#core/titles.ts';
import type { ArtworkUrls } from '../artwork/artwork_urls.ts';
import { readPlaylistItem, titleKindOf } from './title_kind.ts';

/** A film or series as the backend lists it: on the home, in a collection, among the favourites. */
export interface BackendTitle extends KnownTitle {
  /** The backend's own id. It identifies a title without a TMDB id. */
  readonly id: string;
  readonly rating: number | null;
  /** Names or TMDB ids; `genreLabel` reads both. */
  readonly genres: readonly string[];
  readonly overview: string | null;
  readonly releaseDate: string | null;
  /** Null while it has not been checked. */
  readonly isAvailableInPlaylist: boolean | null;
  /** The day on which the playlist should get it, as its local midnight. */
  readonly estimatedArrival: number | null;
  /** Its place in a ranking. */
  readonly rank?: number | null;
  /** Why it was chosen for this viewer. */
  readonly reason?: RecommendationReason | null;
  /** The favourite actor who plays in it. */
  readonly actorName?: string | null;
}

export interface RecommendationReason {
  /** "favorite_actor", "genre_decade", "genre", "decade" or "popular". */
  readonly code: string;
  readonly genre: string | null;
  readonly decade: string | null;
  readonly actor: string | null;
}

/** Builds a title from what is known about it. */
export const backendTitle = (
  known: Pick<BackendTitle, 'id' | 'title' | 'kind'> & Partial<BackendTitle>,
): BackendTitle => ({
  tmdbId: null,
  year: null,
  posterUrl: null,
  backdropUrl: null,
  rating: null,
  genres: [],
  overview: null,
  releaseDate: null,
  isAvailableInPlaylist: null,
  estimatedArrival: null,
  ...known,
});

/** Titles are stored on the device in the same form. */
type TitleRow = Api.Unread<Api.TitleCard | Api.Recommendation>;

/** Lists of titles can also name people and channels, whose ids mean something else. They are left out. */
export const parseBackendTitles = (rows: unknown, urls: ArtworkUrls) =>
  objectsOf(rows)
    .filter(({ type }: TitleRow) => !/^(actor|person|channel)$/i.test(String(type)))
    .map((row) => parseBackendTitle(row, urls));

export function parseBackendTitle(row: TitleRow, urls: ArtworkUrls): BackendTitle {
  const releaseDate = textOf(row.releaseDate ?? row.release_date ?? row.first_air_date);
  return {
    id: textOf(row.id) ?? '',
    kind: titleKindOf(row.type),
    tmdbId: positiveIntOf(row.tmdbId),
    title: textOf(row.title ?? row.name) ?? '',
    year: yearOf(row.year) ?? yearOf(releaseDate),
    posterUrl: posterUrlOf(row, urls),
    backdropUrl: urls.tmdb(row.backdropPath ?? row.backdrop_path, 'original') ?? textOf(row.backdropUrl),
    item: readPlaylistItem(row),
    rating: realOf(row.rating),
    genres: textsOf(row.genres),
    overview: textOf(row.overview),
    releaseDate,
    isAvailableInPlaylist: readAvailability(row),
    estimatedArrival: dayOf(row.estimatedArrival),
    rank: wholeNumberOf(row.rank),
    reason: readReason(row.reason),
    actorName: textOf(row.actorName),
  };
}

function posterUrlOf(row: TitleRow, urls: ArtworkUrls) {
  const [imageUrl, customPath] = [textOf(row.imageUrl), textOf(row.customImagePath)];
  if (imageUrl?.startsWith('http')) return urls.tmdb(imageUrl, 'w500');
  if (row.useCustomImage === true && customPath) return urls.hosted('recommendations', customPath);
  return urls.tmdb(row.tmdbPosterPath ?? row.posterPath ?? row.poster_path ?? row.profile_path, 'w500');
}

function readAvailability(row: TitleRow) {
  if (typeof row.isAvailableInPlaylist === 'boolean') return row.isAvailableInPlaylist;
  const status = textOf(row.verificationStatus ?? row.availabilityStatus)?.toLowerCase();
  return status === 'available' || (status === 'unavailable' ? false : null);
}

function readReason(value: unknown): RecommendationReason | null {
  const row: Api.Unread<Api.RecommendationReason> = rowOf(value);
  const read = (text: unknown) => textOf(text)?.trim() || null;
  const code = read(row.code);
  return code ? { code, genre: read(row.genre), decade: read(row.decade), actor: read(row.actor) } : null;
}

const STATUS = { true: 'AVAILABLE', false: 'UNAVAILABLE', null: 'NOTCHECKED' };

/** The stored form, which `parseBackendTitle` reads back. It lacks what only the home shows. */
export const backendTitleToJson = (title: BackendTitle) => ({
  id: title.id,
  type: title.kind.toUpperCase(),
  tmdbId: title.tmdbId,
  title: title.title,
  year: title.year === null ? null : String(title.year),
  imageUrl: title.posterUrl,
  backdropPath: title.backdropUrl,
  streamId: title.item?.id ?? null,
  playlistId: title.item?.playlistId ?? null,
  rating: title.rating,
  genres: title.genres,
  overview: title.overview,
  releaseDate: title.releaseDate,
  availabilityStatus: STATUS[`${title.isAvailableInPlaylist}`],
  estimatedArrival:
    title.estimatedArrival === null ? null : new Date(toUtcDay(title.estimatedArrival)).toISOString(),
});
