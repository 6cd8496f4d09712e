import {
  AgendaSnapshotFile,
  AgendaStore,
  ChannelMatcher,
  DiscoveryClient,
  type SportsServices,
  TeamCrestCache,
} from '#features/agenda';
import { showFavoritesScreen } from '#features/me';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';

declare module '../services.ts' {
  interface Services extends SportsServices {}
}

export const agendaScopeOf =
  ({ session, http, playlists }: Services) =>
  () => {
    const userId = session.currentUserId();
    const playlistId = playlists.activePlaylist?.id ?? null;
    return userId ? { userId, profileId: http.currentProfileId, playlistId } : null;
  };

export default {
  discovery: (services) =>
    new DiscoveryClient({
      http: services.http,
      locale: () => navigator.language,
      onDeviceEpgRequest: (data) => services.deviceEpg.applyDeviceEpgConfig(data),
    }),
  crests: ({ discovery, platform, environment: { apiBaseUrl, sportsImagesUrl } }) =>
    new TeamCrestCache({ discovery, preferences: platform.preferences, apiBaseUrl, sportsImagesUrl }),
  agendaStore: (services) =>
    new AgendaStore({
      discovery: services.discovery,
      crests: services.crests,
      snapshot: new AgendaSnapshotFile(services.platform.files),
      deviceEpg: services.deviceEpg,
      scope: agendaScopeOf(services),
    }),
  channelMatcher: ({ liveTv, sourceWork, discovery }) =>
    new ChannelMatcher({ liveTv, work: sourceWork, viewerCountry: () => discovery.country }),
  agendaLinks: () => ({ openFavoriteSeries: (screen) => showFavoritesScreen(screen, 'series') }),
} satisfies Builders<SportsServices>;

export const lifeCycle: LifeCycle = {
  tvWarmUp: [{ delayMs: 1000, load: ({ agendaStore }) => agendaStore.ensureAgenda() }],
  refreshOnReturn: ({ agendaStore }) => agendaStore.refreshStaleAgendas(),
  resetForPlaylist: ({ agendaStore }) => agendaStore.resetForPlaylist(),
  resetForProfile: ({ agendaStore }) => agendaStore.reset(),
  resetForAccount: ({ agendaStore }) => agendaStore.clear(),
};
