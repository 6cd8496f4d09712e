import { servicesHook } from '#kit/services_context.ts';
import type { FavoritesService } from './services/favorites_service.ts';
import type { BookmarkStore } from './stores/bookmark_store.ts';
import type { FavoriteSuggestions } from './stores/favorite_suggestions.ts';
import type { FavouritesStore } from './stores/favourites_store.ts';
import type { WatchProgressStore } from './stores/watch_progress_store.ts';

export interface LibraryServices {
  readonly favoritesService: FavoritesService;
  readonly favorites: FavouritesStore;
  readonly favoriteSuggestions: FavoriteSuggestions;
  readonly bookmarks: BookmarkStore;
  readonly watchProgress: WatchProgressStore;
  /** Clears the progress and the recent channels. Resolves to false, with nothing changed, if the backend refuses. */
  readonly clearViewingHistory: () => Promise<boolean>;
}
export const useLibrary = servicesHook<LibraryServices>();
