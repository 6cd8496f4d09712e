import { isLowTierTv } from '#core/device_facts.ts';
import {
  ClientMatchReporter,
  ExplorerFeedProvider,
  ExplorerScreen,
  type ExplorerServices,
  ExplorerSnapshot,
  NewEpisodeWatcher,
} from '#features/explorer';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ExplorerServices {}
}

export default {
  explorerSnapshot: ({ platform }) => new ExplorerSnapshot(platform.files),
  explorerFeed(services) {
    const { http, catalogMatcher, films, series, playlists } = services;
    const activePlaylistId = () => playlists.activePlaylist?.id ?? null;
    return new ExplorerFeedProvider({
      catalogMatcher,
      films,
      series,
      playlists,
      reader: services,
      explorerService: services.explorerService,
      originalTitles: services.originalTitles,
      deviceEpg: services.deviceEpg,
      snapshot: services.explorerSnapshot,
      clientMatches: new ClientMatchReporter({ http, catalogMatcher, films, series, activePlaylistId }),
      newEpisodes: new NewEpisodeWatcher(services),
      isSignedIn: () => services.session.hasSession(),
      isLowTierTv: isLowTierTv(services.device),
    });
  },
} satisfies Builders<ExplorerServices>;

const warmUp = ({ explorerFeed }: Services) => explorerFeed.warmUp();

/** The splash waits for the stored feed and for the code that shows it, but never for the backend. */
async function warmUpExplorer(services: Services) {
  const isBehindSplash = services.appStart.page.kind === 'coldStart';
  await Promise.all([
    warmUp(services),
    isBehindSplash && !services.device.isTvDevice && ExplorerScreen.preload(),
  ]);
}

export const lifeCycle: LifeCycle = {
  loadAtStart: [{ step: 'personalData', load: warmUpExplorer, isAwaited: true }],
  resetForProfile: ({ explorerFeed }) => explorerFeed.reset(),
  reloadForProfile: warmUp,
  reloadForPlaylist: warmUp,
  reloadForLanguage: warmUp,
  resetForAccount: ({ explorerSnapshot }) => explorerSnapshot.delete(),
};
