import { catalogueCacheAge } from '#core/storage/catalogue_cache_age.ts';
import type { LifeCycle } from '../life_cycle.ts';
import { RefreshActivity } from '../refresh_activity.ts';
import { ReturnToForeground } from '../return_to_foreground.ts';
import type { Builders } from '../services.ts';

interface ForegroundServices {
  readonly foreground: ReturnToForeground;
  readonly refreshActivity: RefreshActivity;
}
declare module '../services.ts' {
  interface Services extends ForegroundServices {}
}

export default {
  foreground: ({ platform, session, coldStartProgress, reachability, interactions, lifeCycles }) =>
    new ReturnToForeground({ platform, session, coldStartProgress, reachability, interactions, lifeCycles }),
  refreshActivity: ({
    playback,
    cacheManager,
    catalogueFolder,
    lifeCycles,
    catalogueRefresh,
    foreground,
    playlists,
  }) =>
    new RefreshActivity({
      playback,
      isInView: () => !foreground.isAway,
      activePlaylistId: () => playlists.activePlaylist?.id ?? null,
      isRefreshingAll: () => catalogueRefresh.isRefreshingAll,
      lifeCycles,
      cacheAge: (bucket, playlistId) =>
        catalogueCacheAge(bucket, playlistId, { cacheManager, catalogueFolder }),
    }),
} satisfies Builders<ForegroundServices>;

export const lifeCycle: LifeCycle = {
  refreshOnReturn: ({ refreshActivity }) => refreshActivity.refreshIfStale(),
};
