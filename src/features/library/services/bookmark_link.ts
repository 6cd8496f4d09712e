import type { TitleLink } from '#features/catalogue';
import type { Bookmark } from './bookmark.ts';

export function bookmarkLink({
  streamId,
  mediaType: kind,
  title,
  posterUrl,
  backdropUrl,
  ...bookmark
}: Bookmark): TitleLink {
  const tmdbId = bookmark.tmdbId || undefined;
  // A title that was bookmarked outside the playlist has its TMDB id in both places.
  const playlistItemId = streamId >= 1 && streamId !== tmdbId ? streamId : undefined;
  const year = Number(bookmark.year) || undefined;
  return { kind, isOwn: true, tmdbId, playlistItemId, title, posterUrl, backdropUrl, year };
}
