import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { CalendarService, DiscoveryClient, FollowEditor } from '#features/agenda';
import { FavouritesService } from '#features/library';
import { PlaylistMatchingService } from '#features/metadata';
import {
  OnboardingMemory,
  type OnboardingServices,
  OnboardingStateService,
  OnboardingTracker,
} from '#features/onboarding';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends OnboardingServices {}
}

export default {
  onboarding: ({ platform }) => new OnboardingMemory(platform.preferences),
  onboardingState: ({ platform: { preferences }, session, http, reachability }) =>
    new OnboardingStateService({ preferences, session, http, reachability }),
  onboardingTracker({ http, session, playlistAdder }) {
    const tracker = new OnboardingTracker(http, session);
    playlistAdder.findings.listen(({ action, detail }) => tracker.recordOnboardingAction(action, detail));
    return tracker;
  },
  playlistMatching: ({ http }) => new PlaylistMatchingService(http),
  actAsProfile: (services) => (profileId) => {
    const http = services.http.forProfile(profileId);
    const favourites = new FavouritesService(http, services.artworkUrls, services.texts);
    const discovery = new DiscoveryClient({ http, locale: () => navigator.language });
    const followEditor = new FollowEditor({
      discovery,
      store: null,
      removeFavouriteTeam: (id) =>
        favourites.removeFavouriteTeam(id).then(
          () => true,
          (error) => ignoreExpectedFailure(error) ?? false,
        ),
      viewer: () => profileId,
    });
    return {
      taste: {
        playlistId: () => services.playlists.activePlaylist?.id ?? null,
        service: favourites,
        addFavouriteItem: (item) => favourites.addVodFavourite(item),
        removeFavouriteItem: async (tmdbId, kind) =>
          kind !== 'actor' && favourites.removeVodFavourite(tmdbId, kind),
      },
      services: Object.create(services, {
        discovery: { value: discovery },
        followEditor: { value: followEditor },
      }),
      syncCalendar: () => new CalendarService(http).requestCalendarSync().catch(ignoreExpectedFailure),
    };
  },
} satisfies Builders<OnboardingServices>;

export const lifeCycle: LifeCycle = {
  resetForAccount: ({ onboardingTracker }) => onboardingTracker.reset(),
};
