import { type CatalogueServices, idOfTitle, type TitleLink } from '#features/catalogue';
import type { Bookmark } from './bookmark.ts';

/** Where a bookmark leads. Its stream id counts only while the playlist has the same title under it. */
export function bookmarkLink(
  { streamId, mediaType: kind, title, posterUrl, backdropUrl, ...bookmark }: Bookmark,
  { films, series, catalogMatcher }: Pick<CatalogueServices, 'films' | 'series' | 'catalogMatcher'>,
): TitleLink {
  const tmdbId = bookmark.tmdbId || undefined;
  const year = Number(bookmark.year) || undefined;
  const isSeries = kind === 'series';
  // A title that was bookmarked outside the playlist has its TMDB id in both places.
  const ownId = streamId >= 1 && streamId !== tmdbId ? streamId : undefined;
  const check = (id: number) =>
    isSeries
      ? series.seriesByIdChecked(id, title, tmdbId ?? null)
      : films.movieByIdChecked(id, title, tmdbId ?? null);
  const checked = ownId === undefined ? null : check(ownId);
  const query = { tmdbId, title, year };
  const entry =
    checked?.item ?? (isSeries ? catalogMatcher.matchSeries(query) : catalogMatcher.matchMovie(query));
  const isRuledOut = checked?.idMismatch || (isSeries ? series.canTrustSeriesMiss : films.canTrustMovieMiss);
  const playlistItemId = entry ? idOfTitle(entry) : isRuledOut ? undefined : ownId;
  return { kind, tmdbId, playlistItemId, title, posterUrl, backdropUrl, year };
}
