export { type LibraryServices, useLibrary } from './library_services.ts';
export type { CardItem } from './rules/cards.ts';
export { isSameTitle, listedTitle, type SavedTitle, versionIdsOf } from './rules/compare_saved.ts';
export {
  episodeNumberOf,
  type NextEpisode,
  nextEpisode,
  placeOf,
  resumable,
} from './rules/next_episode.ts';
export { newBookmark, titleOfBookmark, titleOfProgress, titleOfUpcoming } from './rules/saved_titles.ts';
export {
  findEpisodeProgress,
  findFilmProgress,
  findUnlistedProgress,
  isSameWatched,
  isStillWatched,
  progressOf,
  watchedTitle,
} from './rules/title_progress.ts';
export { trackChoiceKeys } from './rules/track_choice_keys.ts';
export { useDetailFavourite, useWatchLater, useWatchLaterToggle } from './screens/library_actions.ts';
export { type Bookmark, keyOfBookmark, type NewBookmark } from './services/bookmark.ts';
export { bookmarkLink } from './services/bookmark_link.ts';
export { BookmarkService } from './services/bookmark_service.ts';
export { curatedFilmIds, curatedPeopleIds, curatedSeriesIds } from './services/curated_ids.ts';
export {
  type FavouriteItem,
  type FavouriteKind,
  readFavourite,
  writeFavourite,
} from './services/favourite_item.ts';
export { FavouritesService } from './services/favourites_service.ts';
export { KeptProgress } from './services/kept_progress.ts';
export { openFavouriteTitle } from './services/open_favourite.ts';
export type { FavouriteTeam, TeamResult } from './services/teams.ts';
export { contentId, WatchNextBridge } from './services/watch_next_bridge.ts';
export {
  isCompleted,
  kindOfEntry,
  type PlayedPosition,
  progressFraction,
  type QueuedEpisode,
  savedIdOf,
  spanMinutes,
  type UpcomingEpisode,
  type WatchProgressItem,
} from './services/watch_progress_item.ts';
export { WatchProgressService } from './services/watch_progress_service.ts';
export { WatchedSeries } from './services/watched_series.ts';
export { BookmarkStore } from './stores/bookmark_store.ts';
export { FavouriteSearch } from './stores/favourite_search.ts';
export { FavouriteSuggestions } from './stores/favourite_suggestions.ts';
export { FavouritesStore } from './stores/favourites_store.ts';
export { WatchProgressStore } from './stores/watch_progress_store.ts';
