import type * as Api from '#api/index.ts';
import { positiveIntOf } from '#core/read_values.ts';
import { idOf, integerOf, numberOf, textOf, timeOf } from './read_fields.ts';

/** A film or series of the playlist on the watch-later list. */
export interface Bookmark {
  /** The film's stream id or the series id. */
  readonly streamId: number;
  readonly mediaType: 'movie' | 'series';
  readonly title: string;
  readonly posterUrl?: string | undefined;
  readonly backdropUrl?: string | undefined;
  readonly year?: string | undefined;
  readonly rating?: number | undefined;
  readonly tmdbId?: number | undefined;
  /** In milliseconds since 1970. */
  readonly createdAt: number;
}
export type NewBookmark = Omit<Bookmark, 'createdAt'>;

/** The backend keeps one bookmark under each. */
export const keyOfBookmark = ({ mediaType, streamId }: Pick<Bookmark, 'mediaType' | 'streamId'>) =>
  `${mediaType} ${streamId}`;

export function readBookmark(row: Api.Unread<Api.Bookmark>): Bookmark | null {
  const { media_type: mediaType, title } = row;
  const streamId = integerOf(row.stream_id);
  if (streamId === undefined || typeof title !== 'string') return null;
  if (mediaType !== 'movie' && mediaType !== 'series') return null;
  return {
    streamId,
    mediaType,
    title,
    posterUrl: textOf(row.poster_url),
    backdropUrl: textOf(row.backdrop_url),
    year: idOf(row.year),
    rating: numberOf(row.rating),
    tmdbId: positiveIntOf(row.tmdb_id) ?? undefined,
    createdAt: timeOf(row.created_at) ?? Date.now(),
  };
}

/** The form of the local copy, which `readBookmark` reads back. */
export const writeBookmark = (bookmark: Bookmark) => ({
  stream_id: bookmark.streamId,
  media_type: bookmark.mediaType,
  title: bookmark.title,
  poster_url: bookmark.posterUrl ?? null,
  backdrop_url: bookmark.backdropUrl ?? null,
  year: bookmark.year ?? null,
  rating: bookmark.rating ?? null,
  tmdb_id: bookmark.tmdbId ?? null,
  created_at: new Date(bookmark.createdAt).toISOString(),
});
