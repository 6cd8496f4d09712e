import { catalogCacheAge } from '#core/storage/catalog_cache_age.ts';
import { RefreshActivity } from '../refresh_activity.ts';
import { ReturnToForeground } from '../return_to_foreground.ts';
import type { Builders } from '../services.ts';

interface ForegroundServices {
  /** Features that show what grows old add how it is refreshed, where they are built. */
  readonly foreground: ReturnToForeground;
  /** The lists of the active playlist, likewise. */
  readonly refreshActivity: RefreshActivity;
}
declare module '../services.ts' {
  interface Services extends ForegroundServices {}
}

export default {
  foreground: ({ platform, session, coldStartProgress, reachability, interactions }) =>
    new ReturnToForeground({ platform, session, coldStartProgress, reachability, interactions }),
  refreshActivity: ({ playback, cacheManager, catalogueFolder, foreground, playlists }) => {
    const refreshActivity = new RefreshActivity({
      playback,
      cacheAge: (bucket, playlistId) =>
        catalogCacheAge(bucket, playlistId, { cacheManager, catalogueFolder }),
    });
    foreground.onReturn(() => refreshActivity.refreshIfStale(playlists.activePlaylist?.id ?? null));
    return refreshActivity;
  },
} satisfies Builders<ForegroundServices>;
