import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { CalendarService, DiscoveryClient, FollowEditor } from '#features/agenda';
import { FavouritesService } from '#features/library';
import { PlaylistMatchingService } from '#features/metadata';
import {
  isFollow,
  OnboardingMemory,
  type OnboardingServices,
  OnboardingStateService,
  OnboardingTracker,
  UnsentPicks,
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
  unsentPicks(services) {
    const { platform, artworkUrls, session, profiles, http, actAsProfile, favourites, followEditor } =
      services;
    const unsentPicks = new UnsentPicks({
      preferences: platform.preferences,
      urls: artworkUrls,
      currentUserId: () => session.currentUserId(),
      profileIds: () => profiles.profileList.map(({ id }) => id),
      activeProfileId: () => http.currentProfileId,
      async send(profileId, picked) {
        const { taste, follow } = actAsProfile(profileId);
        const sent = isFollow(picked) ? follow(picked) : taste.addFavouriteItem(picked);
        return (await sent.catch(ignoreExpectedFailure)) ?? false;
      },
    });
    favourites.removals.listen((removed) => unsentPicks.forgetRemoved(removed));
    followEditor.removals.listen((removed) => unsentPicks.forgetRemoved(removed));
    return unsentPicks;
  },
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
      // What was picked is sent again.
      onRefused: () => {},
    });
    return {
      taste: {
        playlistId: () => services.playlists.activePlaylist?.id ?? null,
        service: favourites,
        profileId: () => profileId,
        unsent: services.unsentPicks,
        addFavouriteItem: (item) => favourites.addVodFavourite(item).then(() => true),
        removeFavouriteItem: async (tmdbId, kind) =>
          kind !== 'actor' && favourites.removeVodFavourite(tmdbId, kind),
      },
      services: Object.create(services, {
        discovery: { value: discovery },
        followEditor: { value: followEditor },
      }),
      follow: async (request) => (await followEditor.follow(request)) !== null,
      syncCalendar: () => new CalendarService(http).requestCalendarSync().catch(ignoreExpectedFailure),
    };
  },
} satisfies Builders<OnboardingServices>;

export const lifeCycle: LifeCycle = {
  loadAtStart: [{ step: 'finalize', load: ({ unsentPicks }) => unsentPicks.send(), isOptional: true }],
  refreshOnReturn: ({ unsentPicks }) => unsentPicks.send(),
  refreshOld: ({ unsentPicks }) => unsentPicks.send(),
  resetForAccount: ({ onboardingTracker }) => onboardingTracker.reset(),
};
