import { isLowTierTv } from '#core/device_facts.ts';
import { RealtimeTables } from '#core/net/realtime_tables.ts';
import {
  BookmarkService,
  BookmarkStore,
  FavouriteSuggestions,
  FavouritesService,
  FavouritesStore,
  KeptProgress,
  type LibraryServices,
  RealtimeSync,
  WatchNextBridge,
  WatchProgressService,
  WatchProgressStore,
} from '#features/library';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';
import { viewerOf } from '../viewer.ts';

interface LibraryBuilt extends LibraryServices {
  readonly realtime: RealtimeTables;
  readonly realtimeSync: RealtimeSync;
}
declare module '../services.ts' {
  interface Services extends LibraryBuilt {}
}

const FAVOURITES_ECHO_MS = 2000;
/** A playing device saves every 15 s, and each save comes back as a change. */
const BETWEEN_PROGRESS_LOADS_MS = 30_000;

export default {
  favouritesService: ({ http, artworkUrls, texts }) => new FavouritesService(http, artworkUrls, texts),
  favourites(services) {
    const {
      favouritesService: service,
      cacheManager: cache,
      artworkUrls: urls,
      interactions,
      engagement,
    } = services;
    return new FavouritesStore({
      service,
      cache,
      urls,
      interactions,
      engagement,
      viewer: () => viewerOf(services),
    });
  },
  favouriteSuggestions: ({ favouritesService, favourites, appLanguage }) =>
    new FavouriteSuggestions(favouritesService, favourites, () => appLanguage.code),
  bookmarks: (services) =>
    new BookmarkStore({
      service: new BookmarkService(services.http),
      preferences: services.platform.preferences,
      viewer: () => viewerOf(services),
    }),
  watchProgress(services) {
    const { http, cacheManager, device, platform, playlists, shownTitles } = services;
    return new WatchProgressStore({
      service: new WatchProgressService(http),
      cache: cacheManager,
      watchNext: new WatchNextBridge(platform.channel('korvello/player'), device.isTvDevice, shownTitles),
      kept: new KeptProgress(platform.preferences),
      viewer: () => viewerOf(services),
      activePlaylistId: () => playlists.activePlaylist?.id ?? '',
    });
  },
  clearViewingHistory:
    ({ watchProgress, liveTv, searchHistory }) =>
    async () => {
      if (!(await watchProgress.clearHistory())) return false;
      await Promise.all([liveTv.clearRecentChannels(), searchHistory.clearSearchHistory()]);
      return true;
    },
  realtime: ({ platform, session, environment }) =>
    new RealtimeTables({ http: platform.http, session, environment }),
  realtimeSync: ({ realtime, favourites, bookmarks, watchProgress, liveTv }) =>
    new RealtimeSync(realtime, [
      {
        tables: ['favorite_movies', 'favorite_series'],
        reload: () => favourites.loadAllFavourites({ forceRefresh: true }),
        quietUntil: () => favourites.lastLocalWrite + FAVOURITES_ECHO_MS,
      },
      { tables: ['bookmarks'], reload: () => bookmarks.loadBookmarks() },
      { tables: ['favorite_channels'], reload: () => liveTv.loadFavouriteChannels() },
      {
        tables: ['watch_progress'],
        reload: () => watchProgress.loadContinueWatching({ force: true }),
        quietUntil: () => (watchProgress.lastNetworkLoad ?? 0) + BETWEEN_PROGRESS_LOADS_MS,
      },
    ]),
} satisfies Builders<LibraryBuilt>;

const reloads = [
  ({ watchProgress }: Services) => watchProgress.loadContinueWatching({ force: true }),
  ({ bookmarks }: Services) => bookmarks.loadBookmarks(),
  ({ favourites }: Services) => favourites.loadAllFavourites({ forceRefresh: true }),
];

export const lifeCycle: LifeCycle = {
  loadAtStart: [
    {
      step: 'personalData',
      load: ({ watchProgress }) => watchProgress.loadContinueWatching({ mode: 'swr' }),
    },
    { step: 'personalData', load: ({ bookmarks }) => bookmarks.loadBookmarks() },
    // A low-end television loads them later, in `tvWarmUp`.
    {
      step: 'personalData',
      load: ({ favourites, device }) => isLowTierTv(device) || favourites.loadAllFavourites(),
    },
    { step: 'finalize', load: ({ realtimeSync }) => realtimeSync.subscribe() },
  ],
  tvWarmUp: [
    {
      delayMs: 1000,
      load: ({ favourites, device }) => isLowTierTv(device) && favourites.loadAllFavourites(),
    },
  ],
  refreshOnReturn: [
    ({ watchProgress }) => watchProgress.reloadIfStale(),
    ({ realtimeSync }) => realtimeSync.subscribe(),
  ],
  resetForPlaylist({ watchProgress, bookmarks }) {
    watchProgress.reset();
    bookmarks.reset();
    return Promise.all([watchProgress.forgetCachedCopy(), bookmarks.forgetLocalCopy()]);
  },
  reloadForPlaylist: reloads,
  resetForProfile: [
    ({ watchProgress }) => watchProgress.reset(),
    ({ bookmarks }) => bookmarks.reset(),
    ({ favouriteSuggestions }) => favouriteSuggestions.reset(),
    ({ favourites }) => favourites.reset(),
  ],
  reloadForProfile: reloads,
  reloadForLanguage: ({ favourites }) => favourites.loadFavouriteVodItems({ forceRefresh: true }),
  resetForAccount: ({ realtimeSync }) => realtimeSync.stop(),
};
