import type { CatalogueMatcher, TitleLink } from '#features/catalogue';
import { titleOfBookmark } from '../rules/saved_titles.ts';
import type { Bookmark } from './bookmark.ts';

export const bookmarkLink = (
  bookmark: Bookmark,
  catalogueMatcher: Pick<CatalogueMatcher, 'itemOf'>,
): TitleLink => ({
  ...titleOfBookmark(bookmark),
  isOwn: true,
  // A title that was bookmarked outside the playlist has its TMDB id in both places.
  item: bookmark.streamId === bookmark.tmdbId ? undefined : catalogueMatcher.itemOf(bookmark.streamId),
});
