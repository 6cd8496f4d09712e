/*
 * Reads recommended titles, each with the reason it was chosen, from JSON of unknown shape. Both
 * exported readers end in `parseRecommendation`, which builds one title from one row; the feed
 * reader first unwraps `items`. Fields that cannot be read turn into null or a fallback value, and
 * the row itself is kept.
 */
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
import type { PlaylistItem } from '#core/titles.ts';
import { type ReaderContext, unknownTitle } from './reader_context.ts';
import { readPlaylistItem, type TmdbTitle, titleKindOf } from './title_kind.ts';

/** A title chosen for this viewer. */
export interface Recommendation extends TmdbTitle {
  readonly title: string;
  readonly year: number | null;
  readonly imageUrl: string | null;
  readonly backdropUrl: string | null;
  readonly rating: number | null;
  readonly overview: string | null;
  /** Names or TMDB ids; `genreLabel` reads both. */
  readonly genres: readonly string[];
  readonly isAvailableInPlaylist: boolean;
  readonly item?: PlaylistItem | undefined;
  readonly quality: string | null;
  /**
   * Null when the backend gives no code, even if it names a genre or an actor.
   */
  readonly reason: RecommendationReason | null;
  readonly actorName: string | null;
}

export interface RecommendationReason {
  /** "favorite_actor", "genre_decade", "genre", "decade" or "popular". */
  readonly code: string;
  readonly genre: string | null;
  readonly decade: string | null;
  readonly actor: string | null;
}

export interface ForYouFeed {
  readonly items: readonly Recommendation[];
}

export const parseRecommendations = (rows: unknown, context: ReaderContext) =>
  objectsOf(rows).map((row) => parseRecommendation(row, context));

/**
 * Reading `items` from null or undefined would throw, so a value that is not an object is handed
 * on as a null list.
 */
export const parseForYouFeed = (value: unknown, context: ReaderContext): ForYouFeed => ({
  items: parseRecommendations(isObject(value) ? value.items : null, context),
});

/**
 * `TmdbTitle` demands a number, so a missing id becomes 0 rather than null. Picture addresses are
 * taken as sent, without the artwork service.
 */
const parseRecommendation = (row: Row, context: ReaderContext): Recommendation => ({
  tmdbId: wholeNumberOf(row.tmdbId) ?? 0,
  kind: titleKindOf(row.type),
  title: textOf(row.title) ?? unknownTitle(context),
  year: yearOf(row.year),
  imageUrl: textOf(row.imageUrl),
  backdropUrl: textOf(row.backdropUrl),
  rating: realOf(row.rating),
  overview: textOf(row.overview),
  genres: textsOf(row.genres),
  isAvailableInPlaylist: row.isAvailableInPlaylist === true,
  item: readPlaylistItem(row),
  quality: textOf(row.quality),
  reason: parseRecommendationReason(row.reason),
  actorName: textOf(row.actorName),
});

/**
 * The code decides whether there is a reason at all. Texts are trimmed, and `||` turns blank ones
 * into null: { code: "genre", genre: " Drama " } gives the genre "Drama" with a null decade and
 * actor, while { code: " ", genre: "Drama" } gives null.
 */
function parseRecommendationReason(value: unknown): RecommendationReason | null {
  const read = (key: string) => (isObject(value) && textOf(value[key])?.trim()) || null;
  const code = read('code');
  return code ? { code, genre: read('genre'), decade: read('decade'), actor: read('actor') } : null;
}
