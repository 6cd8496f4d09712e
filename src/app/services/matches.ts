import { FollowEditor, MatchDetailCache, type MatchServices } from '#features/agenda';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';
import { agendaScopeOf } from './sports.ts';

declare module '../services.ts' {
  interface Services extends MatchServices {}
}

export default {
  followEditor: (services) =>
    new FollowEditor({
      discovery: services.discovery,
      store: services.agendaStore,
      removeFavoriteTeam: (id) => services.favorites.removeFavoriteTeam(id),
      viewer: () => `${services.session.currentUserId()}|${services.http.currentProfileId}`,
    }),
  matchDetailCache: (services) => new MatchDetailCache(services.discovery, agendaScopeOf(services)),
} satisfies Builders<MatchServices>;

export const lifeCycle: LifeCycle = {
  resetForProfile: ({ matchDetailCache }) => matchDetailCache.clear(),
};
