import { servicesHook } from '#kit/services_context.ts';
import type { FavouritesService } from './services/favourites_service.ts';
import type { BookmarkStore } from './stores/bookmark_store.ts';
import type { FavouriteSuggestions } from './stores/favourite_suggestions.ts';
import type { FavouritesStore } from './stores/favourites_store.ts';
import type { WatchProgressStore } from './stores/watch_progress_store.ts';

export interface LibraryServices {
  readonly favouritesService: FavouritesService;
  readonly favourites: FavouritesStore;
  readonly favouriteSuggestions: FavouriteSuggestions;
  readonly bookmarks: BookmarkStore;
  readonly watchProgress: WatchProgressStore;
  /**
   * Clears the progress and the recent channels. Resolves to false, with nothing
   * changed, if the backend refuses.
   */
  readonly clearViewingHistory: () => Promise<boolean>;
}
export const useLibrary = servicesHook<LibraryServices>();
