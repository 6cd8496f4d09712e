import { isLowTierTv } from '#core/device_facts.ts';
import { RealtimeTables } from '#core/net/realtime_tables.ts';
import {
  BookmarkService,
  BookmarkStore,
  FavoriteSuggestions,
  FavoritesService,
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

const FAVORITES_ECHO_MS = 2000;
/** A playing device saves every 15 s, and each save comes back as a change. */
const BETWEEN_PROGRESS_LOADS_MS = 30_000;

export default {
  favoritesService: ({ http, artworkUrls, texts }) => new FavoritesService(http, artworkUrls, texts),
  favorites(services) {
    const {
      favoritesService: service,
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
  favoriteSuggestions: ({ favoritesService, favorites, appLanguage }) =>
    new FavoriteSuggestions(favoritesService, favorites, () => appLanguage.code),
  bookmarks: (services) =>
    new BookmarkStore({
      service: new BookmarkService(services.http),
      preferences: services.platform.preferences,
      viewer: () => viewerOf(services),
    }),
  watchProgress(services) {
    const { http, cacheManager, device, platform, playlists } = services;
    return new WatchProgressStore({
      service: new WatchProgressService(http),
      cache: cacheManager,
      watchNext: new WatchNextBridge(platform.channel('korvello/player'), device.isTvDevice),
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
  realtimeSync: ({ realtime, favorites, bookmarks, watchProgress, liveTv }) =>
    new RealtimeSync(realtime, [
      {
        tables: ['favorite_movies', 'favorite_series'],
        reload: () => favorites.loadAllFavorites({ forceRefresh: true }),
        quietUntil: () => favorites.lastLocalWrite + FAVORITES_ECHO_MS,
      },
      { tables: ['bookmarks'], reload: () => bookmarks.loadBookmarks() },
      { tables: ['favorite_channels'], reload: () => liveTv.loadFavoriteChannels() },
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
  ({ favorites }: Services) => favorites.loadAllFavorites({ forceRefresh: true }),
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
      load: ({ favorites, device }) => isLowTierTv(device) || favorites.loadAllFavorites(),
    },
    { step: 'finalize', load: ({ realtimeSync }) => realtimeSync.subscribe() },
  ],
  tvWarmUp: [
    { delayMs: 1000, load: ({ favorites, device }) => isLowTierTv(device) && favorites.loadAllFavorites() },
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
    ({ favoriteSuggestions }) => favoriteSuggestions.reset(),
    ({ favorites }) => favorites.reset(),
  ],
  reloadForProfile: reloads,
  reloadForLanguage: ({ favorites }) => favorites.loadFavoriteVodItems({ forceRefresh: true }),
  resetForAccount: ({ realtimeSync }) => realtimeSync.stop(),
};
