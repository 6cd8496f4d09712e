import { isLowTierTv } from '#core/device_facts.ts';
import {
  BookmarkService,
  BookmarkStore,
  FavouriteSuggestions,
  FavouritesService,
  FavouritesStore,
  KeptProgress,
  type LibraryServices,
  WatchedSeries,
  WatchNextBridge,
  WatchProgressService,
  WatchProgressStore,
} from '#features/library';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';
import { tellRefusal } from '../tell_refusal.ts';
import { viewerOf } from '../viewer.ts';

declare module '../services.ts' {
  interface Services extends LibraryServices {}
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
      onRefused: () => tellRefusal(services, 'favorites.changeFailed'),
    });
  },
  favouriteSuggestions: ({ favouritesService, favourites, appLanguage }) =>
    new FavouriteSuggestions(favouritesService, favourites, () => appLanguage.code),
  bookmarks: (services) =>
    new BookmarkStore({
      service: new BookmarkService(services.http),
      preferences: services.platform.preferences,
      viewer: () => viewerOf(services),
      onRefused: () => tellRefusal(services, 'favorites.changeFailed'),
    }),
  watchProgress(services) {
    const { http, cacheManager, device, platform, playlists, shownTitles } = services;
    return new WatchProgressStore({
      service: new WatchProgressService(http),
      cache: cacheManager,
      watchNext: new WatchNextBridge(platform.channel('korvello/player'), device.isTvDevice, shownTitles),
      kept: new KeptProgress(platform.preferences),
      watchedSeries: new WatchedSeries(services),
      viewer: () => viewerOf(services),
      activePlaylistId: () => playlists.activePlaylist?.id ?? '',
      onRefused: () => tellRefusal(services, 'favorites.changeFailed'),
    });
  },
  clearViewingHistory:
    ({ watchProgress, liveTv, searchHistory, downloads }) =>
    async () => {
      if (!(await watchProgress.clearHistory())) return false;
      await Promise.all([
        liveTv.clearRecentChannels(),
        searchHistory.clearSearchHistory(),
        downloads.forgetPositions(),
      ]);
      return true;
    },
} satisfies Builders<LibraryServices>;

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
  ],
  tvWarmUp: [
    {
      delayMs: 1000,
      load: ({ favourites, device }) => isLowTierTv(device) && favourites.loadAllFavourites(),
    },
  ],
  refreshOnReturn: ({ watchProgress }) => watchProgress.reloadIfStale(),
  resetForPlaylist({ watchProgress, bookmarks }) {
    watchProgress.reset();
    bookmarks.reset();
    return Promise.all([watchProgress.forgetCachedCopy(), bookmarks.forgetLocalCopy()]);
  },
  reloadForPlaylist: reloads,
  resetForAccount: ({ watchProgress }) => watchProgress.forgetSent(),
  resetForProfile: [
    ({ watchProgress }) => watchProgress.reset(),
    ({ bookmarks }) => bookmarks.reset(),
    ({ favouriteSuggestions }) => favouriteSuggestions.reset(),
    ({ favourites }) => favourites.reset(),
  ],
  reloadForProfile: reloads,
  reloadAfter: [
    {
      subjects: ['favourites', 'language'],
      reload: ({ favourites }) => favourites.loadFavouriteVodItems({ forceRefresh: true }),
      quiet: { since: ({ favourites }) => favourites.lastLocalWrite, ms: FAVOURITES_ECHO_MS },
    },
    { subjects: ['teams'], reload: ({ favourites }) => favourites.loadFavouriteTeams() },
    { subjects: ['bookmarks'], reload: ({ bookmarks }) => bookmarks.loadBookmarks() },
    {
      subjects: ['history'],
      reload: ({ watchProgress }) => watchProgress.loadContinueWatching({ force: true }),
    },
    {
      subjects: ['progress'],
      reload: ({ watchProgress }) => watchProgress.loadContinueWatching({ force: true }),
      quiet: {
        since: ({ watchProgress }) => watchProgress.lastNetworkLoad ?? 0,
        ms: BETWEEN_PROGRESS_LOADS_MS,
      },
    },
  ],
};
