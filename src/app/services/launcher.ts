import { isLowTierTv } from '#core/device_facts.ts';
import { catalogueIdOf } from '#core/titles.ts';
import { FilmDetailSources } from '#features/catalogue';
import {
  Launcher,
  type LauncherServices,
  PendingAutoplay,
  StreamLocator,
  VersionChoices,
  VersionLabels,
} from '#features/launcher';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends LauncherServices {}
}

export default {
  pendingAutoplay: () => new PendingAutoplay(),
  versionChoices: ({ platform, films, series, liveQuality, networkCost, http, session }) =>
    new VersionChoices({
      preferences: platform.preferences,
      films,
      series,
      liveQuality,
      networkCost,
      scopeId: () => http.currentProfileId ?? session.currentUserId(),
    }),
  versionLabels: (services) =>
    new VersionLabels(services.measuredQualities, new FilmDetailSources(services, services.http)),
  launcher(services) {
    const { streamAddresses, explorerService, xtream, portal, playlists, session, http, device } = services;
    const activePlaylistId = () => playlists.activePlaylist?.id ?? null;
    return new Launcher({
      services,
      locator: new StreamLocator({
        streamAddresses,
        explorerService,
        catalogueId: (item) => catalogueIdOf(item, activePlaylistId()),
        loginKey: () => xtream.generation,
      }),
      nativePlayer: services.nativePlayer,
      pendingAutoplay: services.pendingAutoplay,
      titleLinks: services.titleLinks,
      interactions: services.interactions,
      texts: services.texts,
      isTvDevice: device.isTvDevice,
      canPrefetch: () => !portal.hasCredentials && !isLowTierTv(device),
      activePlaylistId,
      viewer: () => ({ userId: session.currentUserId(), profileId: http.currentProfileId }),
    });
  },
} satisfies Builders<LauncherServices>;

export const lifeCycle: LifeCycle = {
  resetForPlaylist: ({ pendingAutoplay }) => pendingAutoplay.reset(),
  resetForProfile: ({ pendingAutoplay }) => pendingAutoplay.reset(),
};
