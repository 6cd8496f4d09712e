import { servicesHook } from '#kit/services_context.ts';
import type { BookmarkProvider } from './providers/bookmark_provider.ts';
import type { FavoriteSuggestions } from './providers/favorite_suggestions.ts';
import type { FavoritesProvider } from './providers/favorites_provider.ts';
import type { WatchProgressProvider } from './providers/watch_progress_provider.ts';
import type { FavoritesService } from './services/favorites_service.ts';

export interface LibraryServices {
  readonly favoritesService: FavoritesService;
  readonly favorites: FavoritesProvider;
  readonly favoriteSuggestions: FavoriteSuggestions;
  readonly bookmarks: BookmarkProvider;
  readonly watchProgress: WatchProgressProvider;
  /** Clears the progress and the recent channels. Resolves to false, with nothing changed, if the backend refuses. */
  readonly clearViewingHistory: () => Promise<boolean>;
}
export const useLibrary = servicesHook<LibraryServices>();
