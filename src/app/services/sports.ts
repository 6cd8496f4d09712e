import {
  AgendaSnapshotFile,
  AgendaStore,
  ChannelMatcher,
  DiscoveryClient,
  type SportsServices,
  TeamCrestCache,
} from '#features/agenda';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';

declare module '../services.ts' {
  interface Services extends SportsServices {}
}

const agendaScopeOf =
  ({ session, http, playlists }: Services) =>
  () => {
    const userId = session.currentUserId();
    const playlistId = playlists.activePlaylist?.id ?? null;
    return userId ? { userId, profileId: http.currentProfileId, playlistId } : null;
  };

export default {
  discovery: (services) => new DiscoveryClient({ http: services.http, locale: () => navigator.language }),
  crests: ({ discovery, platform, environment: { apiBaseUrl, sportsImagesUrl } }) =>
    new TeamCrestCache({ discovery, preferences: platform.preferences, apiBaseUrl, sportsImagesUrl }),
  agendaStore: (services) =>
    new AgendaStore({
      discovery: services.discovery,
      crests: services.crests,
      snapshot: new AgendaSnapshotFile(services.platform.files),
      scope: agendaScopeOf(services),
    }),
  channelMatcher: ({ liveTv, sourceWork, discovery }) =>
    new ChannelMatcher({ liveTv, work: sourceWork, viewerCountry: () => discovery.country }),
} satisfies Builders<SportsServices>;

export const lifeCycle: LifeCycle = {
  tvWarmUp: [{ delayMs: 1000, load: ({ agendaStore }) => agendaStore.ensureAgenda() }],
  resetForPlaylist: ({ agendaStore }) => agendaStore.resetForPlaylist(),
  resetForProfile: ({ agendaStore }) => agendaStore.reset(),
  resetForAccount: ({ agendaStore }) => agendaStore.clear(),
};
