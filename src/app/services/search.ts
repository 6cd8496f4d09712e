import {
  createSearchWork,
  LiveSearchLines,
  SearchHistoryStore,
  SearchIndex,
  type SearchServices,
  TvSearchScreen,
} from '#features/search';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';
import { choicesOwner } from '../viewer.ts';

declare module '../services.ts' {
  interface Services extends SearchServices {}
}

export default {
  searchHistory: (services) =>
    new SearchHistoryStore(services.platform.preferences, () => choicesOwner(services)),
  searchIndex: ({ films, series, liveTv, platform, shownTitles }) =>
    new SearchIndex({ films, series, liveTv }, createSearchWork(platform), shownTitles),
  liveSearchLines: ({ discovery, channelMatcher, platform, explorerService, playlists }) =>
    new LiveSearchLines({
      discovery,
      channelMatcher,
      preferences: platform.preferences,
      owner: () => ({
        scope: explorerService.cacheScopeKey(),
        playlistId: playlists.activePlaylist?.id ?? null,
      }),
    }),
} satisfies Builders<SearchServices>;

export const lifeCycle: LifeCycle = {
  tvWarmUp: [
    {
      delayMs: 500,
      load: ({ liveSearchLines }) =>
        Promise.all([TvSearchScreen.preload(), liveSearchLines.refreshLiveSearchLines()]),
    },
  ],
  resetForPlaylist: ({ searchIndex }) => searchIndex.reset(),
  resetForProfile: ({ searchIndex }) => searchIndex.reset(),
  resetForAccount: ({ liveSearchLines }) => liveSearchLines.forgetStoredLines(),
};
