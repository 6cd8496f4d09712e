import { isLowTierTv } from '#core/device_facts.ts';
import {
  ClientMatchReporter,
  ExplorerScreen,
  type ExplorerServices,
  ExplorerSnapshot,
  HomeFeedStore,
  NewEpisodeWatcher,
  preloadHomePictures,
  TvHomeScreen,
} from '#features/explorer';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ExplorerServices {}
}

export default {
  explorerSnapshot: ({ platform }) => new ExplorerSnapshot(platform.files),
  explorerFeed(services) {
    const { http, catalogueMatcher, films, series, playlists } = services;
    const activePlaylistId = () => playlists.activePlaylist?.id ?? null;
    return new HomeFeedStore({
      catalogueMatcher,
      films,
      series,
      playlists,
      reader: services,
      explorerService: services.explorerService,
      originalTitles: services.originalTitles,
      deviceEpg: services.deviceEpg,
      snapshot: services.explorerSnapshot,
      clientMatches: new ClientMatchReporter({ http, catalogueMatcher, films, series, activePlaylistId }),
      newEpisodes: new NewEpisodeWatcher(services),
      isSignedIn: () => services.session.hasSession(),
      isLowTierTv: isLowTierTv(services.device),
    });
  },
} satisfies Builders<ExplorerServices>;

const reload = ({ explorerFeed }: Services) => explorerFeed.reloadIfShown();
const isBehindSplash = ({ appStart }: Services) => appStart.page.kind === 'coldStart';

export const lifeCycle: LifeCycle = {
  loadAtStart: [
    {
      step: 'profile',
      load: (services) =>
        isBehindSplash(services) && (services.device.isTvDevice ? TvHomeScreen : ExplorerScreen).preload(),
    },
    // The splash waits for the stored feed, but never for the backend.
    {
      step: 'personalData',
      load: (services) => isBehindSplash(services) && services.explorerFeed.warmUp(),
      isAwaited: true,
    },
  ],
  tvWarmUp: [{ delayMs: 2000, load: preloadHomePictures }],
  refreshOnReturn: ({ explorerFeed }) => explorerFeed.refreshIfStale(),
  resetForProfile: ({ explorerFeed }) => explorerFeed.reset(),
  reloadForProfile: reload,
  reloadForPlaylist: reload,
  reloadForLanguage: reload,
  resetForAccount: ({ explorerSnapshot }) => explorerSnapshot.delete(),
};
