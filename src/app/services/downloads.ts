import { type DownloadServices, DownloadStore } from '#features/downloads';
import type { LifeCycle } from '../life_cycle.ts';
import { onIdChange } from '../on_id_change.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends DownloadServices {}
}

export default {
  downloads(services) {
    const { platform, cacheManager, http, session, profiles, playlists, playerUserAgent, streamHeaders } =
      services;
    const downloads = new DownloadStore({
      platform,
      openBox: () => cacheManager.ensureCacheOpen(),
      profileId: () => http.currentProfileId,
      userId: () => session.currentUserId(),
      playlistId: () => playlists.activePlaylist?.id ?? null,
      playlistAddress: () => playlists.activePlaylist?.url ?? '',
      userAgent: (address) =>
        streamHeaders.streamHeadersFor(address)?.['User-Agent'] ?? playerUserAgent.effectiveUserAgent(),
      accountOf: (playlistId) => playlists.accountOf(playlistId),
      placeOf: (entry, fault) => services.launcher.downloadPlace(entry, fault),
      addressOf: (stream) => services.streamLocator.addressOf(stream),
      probableAddressOf: (stream) => services.streamLocator.probableAddressOf(stream),
    });
    for (const scope of [profiles, playlists]) scope.subscribe(() => downloads.refreshCompletedSet());
    const { films, series } = services;
    // If the provider was down at the start, a download uses numbers from an old list, and other titles may have them now.
    // As soon as it receives data, the provider can send the list. A small device may not need the other one.
    onIdChange(
      downloads,
      () => downloads.receiving?.id,
      () => void (downloads.receiving?.kind === 'movie' ? films : series).waitForFreshItems(),
    );
    for (const list of [films, series]) {
      let read: object | null = null;
      list.subscribe(() => {
        const items = list.isLoaded ? list.items : null;
        if (items && items !== read) void downloads.followLists();
        read = items;
      });
    }
    return downloads;
  },
} satisfies Builders<DownloadServices>;

export const lifeCycle: LifeCycle = {
  refreshOnReturn: ({ downloads }) => downloads.maintainDownloads(),
  resetForAccount: ({ downloads, device }) => device.isTvDevice || downloads.purgeAll(),
};
