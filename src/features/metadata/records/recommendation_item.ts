/*
 * Reads loosely shaped rows into flat items and writes such items back to JSON.
 * `parseRecommendationItem` accepts camelCase and snake_case names for several fields, and leaves
 * type, availability and picture to helpers with their own rules of precedence.
 * `recommendationItemToJson` is its counterpart, so a change to how one spells a field has to be
 * matched in the other. Code that has no JSON row builds items with `recommendationItem`, which
 * fills in the defaults.
 */
import { toUtcDay } from '#core/days.ts';
import { dayOf, type Row, realOf, textOf, textsOf, wholeNumberOf, yearOf } from '#core/read_values.ts';
import type { PlaylistItem, TitleKind } from '#core/titles.ts';
import type { ArtworkUrls } from '../artwork/artwork_urls.ts';
import { readPlaylistItem, titleKindOf } from './title_kind.ts';

export type MediaType = TitleKind | 'actor' | 'documentary' | 'channel';

/** Whether the backend found a title in the active playlist. */
export type AvailabilityStatus = 'available' | 'unavailable' | 'notChecked';

/** A title of the trending row, a curated list or the favourites. */
export interface RecommendationItem {
  /**
   * Empty when the row has no readable id.
   */
  readonly id: string;
  readonly title: string;
  readonly year: number | null;
  readonly rating: number | null;
  /** Names or TMDB ids; `genreLabel` reads both. */
  readonly genres: readonly string[];
  readonly type: MediaType;
  readonly tmdbId: number | null;
  /** The poster's complete address. */
  readonly imageUrl: string | null;
  /**
   * "notChecked" also covers a status text that the reader does not know.
   */
  readonly availability: AvailabilityStatus;
  readonly rank: number | null;
  readonly overview: string | null;
  readonly releaseDate: string | null;
  readonly posterPath: string | null;
  readonly backdropPath: string | null;
  readonly showUnavailableBadge: boolean;
  /** Milliseconds since 1970. */
  readonly estimatedArrival: number | null;
  readonly item?: PlaylistItem | undefined;
  readonly quality: string | null;
}

/** Builds an item from what is known about it. */
export const recommendationItem = (
  known: Pick<RecommendationItem, 'id' | 'title' | 'type'> & Partial<RecommendationItem>,
): RecommendationItem => ({
  year: null,
  rating: null,
  genres: [],
  tmdbId: null,
  imageUrl: null,
  availability: 'notChecked',
  rank: null,
  overview: null,
  releaseDate: null,
  posterPath: null,
  backdropPath: null,
  showUnavailableBadge: false,
  estimatedArrival: null,
  quality: null,
  ...known,
});

/** Null for actors, documentaries and channels, which the catalogue cannot match. */
export const kindOfItem = ({ type }: Pick<RecommendationItem, 'type'>): TitleKind | null =>
  type === 'movie' || type === 'series' ? type : null;

/**
 * Ignores case, which lets the upper-case form from `recommendationItemToJson` read back. "Person"
 * gives "actor" and "TV" gives "series". A missing value becomes the text "undefined" and so ends
 * as "movie", like every other unknown word.
 */
export function mediaTypeFromText(value: unknown): MediaType {
  const type = String(value).toLowerCase();
  if (type === 'actor' || type === 'person') return 'actor';
  return type === 'documentary' || type === 'channel' ? type : titleKindOf(type);
}

/**
 * A boolean outranks any status text: false together with the status "AVAILABLE" gives
 * "unavailable".
 */
export function availabilityFromJson(row: Row): AvailabilityStatus {
  if (typeof row.isAvailableInPlaylist === 'boolean')
    return row.isAvailableInPlaylist ? 'available' : 'unavailable';
  // `??` passes over null and undefined alone, so an unknown word in `verificationStatus` hides
  // `availabilityStatus` and gives "notChecked".
  const status = textOf(row.verificationStatus ?? row.availabilityStatus)?.toLowerCase();
  return status === 'available' || status === 'unavailable' ? status : 'notChecked';
}

export function parseRecommendationItem(row: Row, urls: ArtworkUrls): RecommendationItem {
  // The first spelling that is present wins. The text is also the second source of the year:
  // without a readable `year`, "2019-05-02" gives 2019.
  const releaseDate = textOf(row.releaseDate ?? row.release_date ?? row.first_air_date);
  // `profile_path` is TMDB's name for a person's picture, so actors get theirs through the same
  // field.
  const posterPath = textOf(row.posterPath ?? row.poster_path ?? row.profile_path);
  return {
    id: textOf(row.id) ?? '',
    title: textOf(row.title ?? row.name) ?? '',
    year: yearOf(row.year) ?? yearOf(releaseDate),
    rating: realOf(row.rating),
    genres: textsOf(row.genres),
    type: mediaTypeFromText(row.type),
    tmdbId: wholeNumberOf(row.tmdbId),
    imageUrl: recommendationImageUrl(row, posterPath, urls),
    availability: availabilityFromJson(row),
    rank: wholeNumberOf(row.rank),
    overview: textOf(row.overview),
    releaseDate,
    posterPath,
    backdropPath: textOf(row.backdropPath ?? row.backdrop_path),
    showUnavailableBadge: row.showUnavailableBadge === true,
    estimatedArrival: dayOf(row.estimatedArrival),
    item: readPlaylistItem(row),
    quality: textOf(row.quality),
  };
}

/**
 * The order of the checks is the precedence: a complete address, then a custom image, then the
 * TMDB poster. An `imageUrl` such as "/x.jpg" does not start with "http" and is passed over. A
 * custom path counts only together with `useCustomImage`, so "c.jpg" without the flag falls
 * through to the poster.
 */
function recommendationImageUrl(row: Row, posterPath: string | null, urls: ArtworkUrls) {
  const [imageUrl, customPath] = [textOf(row.imageUrl), textOf(row.customImagePath)];
  if (imageUrl?.startsWith('http')) return urls.tmdb(imageUrl, 'w500');
  if (row.useCustomImage === true && customPath) return urls.hosted('recommendations', customPath);
  // `tmdbPosterPath` comes before the path that the caller has already read from the other
  // spellings.
  return urls.tmdb(row.tmdbPosterPath ?? posterPath, 'w500');
}

export const homeItemBackdropUrl = (item: Pick<RecommendationItem, 'backdropPath'>, urls: ArtworkUrls) =>
  urls.tmdb(item.backdropPath, 'original');

/** The stored form, which `parseRecommendationItem` reads back into an equal item. */
export const recommendationItemToJson = ({ availability, item: stream, ...item }: RecommendationItem) => ({
  ...item,
  streamId: stream?.id ?? null,
  playlistId: stream?.playlistId ?? null,
  year: item.year === null ? null : String(item.year),
  type: item.type.toUpperCase(),
  availabilityStatus: availability.toUpperCase(),
  estimatedArrival:
    item.estimatedArrival === null ? null : new Date(toUtcDay(item.estimatedArrival)).toISOString(),
});
