import { isLowTierTv } from '#core/device_facts.ts';
import { catalogueIdOf } from '#core/titles.ts';
import {
  Launcher,
  type LauncherServices,
  PendingAutoplay,
  VersionChoices,
  VersionLabels,
} from '#features/launcher';
import { StreamLocator } from '#provider/streams/stream_locator.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';
import { choicesOwner, viewerOf } from '../viewer.ts';

interface LauncherBuilt extends LauncherServices {
  readonly streamLocator: StreamLocator;
}
declare module '../services.ts' {
  interface Services extends LauncherBuilt {}
}

export default {
  pendingAutoplay: () => new PendingAutoplay(),
  versionChoices: ({
    platform,
    films,
    series,
    downloads,
    liveQuality,
    networkCost,
    appLanguage,
    http,
    session,
  }) =>
    new VersionChoices({
      preferences: platform.preferences,
      films,
      series,
      downloads,
      liveQuality,
      networkCost,
      uiLanguage: () => appLanguage.code,
      scopeId: () => choicesOwner({ http, session }),
    }),
  versionLabels: ({ measuredQualities, activeProvider }) =>
    new VersionLabels(measuredQualities, activeProvider),
  streamLocator: ({ streamAddresses, explorerService, playlists, activeProvider }) =>
    new StreamLocator({
      streamAddresses,
      addressElsewhere: ({ kind, item: { playlistId, id }, containerExtension }) =>
        explorerService.getStreamUrl({
          playlistId,
          streamId: id,
          ...(kind === 'episode' && { contentType: 'series', episodeId: id, containerExtension }),
        }),
      catalogueId: (item) => catalogueIdOf(item, playlists.activePlaylist?.id),
      linksExpire: () => activeProvider.client?.linksExpire ?? false,
      loginKey: () => activeProvider.client?.generation ?? 0,
    }),
  launcher(services) {
    const { streamLocator, playlists, session, http, device } = services;
    return new Launcher({
      services,
      locator: streamLocator,
      nativePlayer: services.nativePlayer,
      pendingAutoplay: services.pendingAutoplay,
      titleLinks: services.titleLinks,
      interactions: services.interactions,
      texts: services.texts,
      isTvDevice: device.isTvDevice,
      canPrefetch: () => !streamLocator.linksExpire && !isLowTierTv(device),
      activePlaylistId: () => playlists.activePlaylist?.id ?? null,
      viewer: () => viewerOf({ session, http }),
    });
  },
} satisfies Builders<LauncherBuilt>;

export const lifeCycle: LifeCycle = {
  resetForPlaylist: ({ pendingAutoplay }) => pendingAutoplay.reset(),
  resetForProfile: ({ pendingAutoplay }) => pendingAutoplay.reset(),
};
