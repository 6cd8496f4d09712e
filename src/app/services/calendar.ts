import { isLowTierTv } from '#core/device_facts.ts';
import {
  CalendarProvider,
  CalendarService,
  type CalendarServices,
  FoundReminderChecker,
} from '#features/agenda';
import { showFavoritesScreen } from '#features/me';
import { openTvTeamsPage } from '#features/onboarding';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders, Services } from '../services.ts';

declare module '../services.ts' {
  interface Services extends CalendarServices {}
}

export default {
  calendarService: ({ http }) => new CalendarService(http),
  calendar: (services) =>
    new CalendarProvider({
      service: services.calendarService,
      cache: services.cacheManager,
      preferences: services.platform.preferences,
      viewer() {
        const userId = services.session.currentUserId();
        return userId ? { userId, profileId: services.http.currentProfileId } : null;
      },
      async releaseDelaysOf(playlistId) {
        const { contentSpeed } = services.playlistMonitors.of(playlistId);
        await contentSpeed.load();
        const stats = contentSpeed.value?.delayStats;
        return stats
          ? { cinema: stats.cinema?.median ?? null, streaming: stats.streaming?.median ?? null }
          : null;
      },
    }),
  foundReminders: ({ calendar, calendarService, films, series, catalogMatcher, playlists }) =>
    new FoundReminderChecker({
      calendar,
      service: calendarService,
      films,
      series,
      matcher: catalogMatcher,
      activePlaylist: () => playlists.activePlaylist,
    }),
  calendarLinks: (services) => ({
    openAddFavourites: (screen) => showFavoritesScreen(screen),
    openTvTeamsSetup: (screen) => openTvTeamsPage(screen, (team) => services.favorites.addFavoriteTeam(team)),
  }),
} satisfies Builders<CalendarServices>;

const reload = ({ calendar }: Services) => calendar.loadCalendarEvents({ force: true });
const reset = ({ calendar }: Services) => calendar.resetCalendarProvider();

export const lifeCycle: LifeCycle = {
  loadAtStart: [
    {
      step: 'personalData',
      // A low-end television loads it later, in `tvWarmUp`.
      load: ({ calendar, device }) =>
        isLowTierTv(device) || calendar.loadCalendarEvents({ force: !device.isTvDevice }),
      isOptional: true,
    },
    { step: 'finalize', load: ({ foundReminders }) => foundReminders.startCatalogWatch() },
  ],
  tvWarmUp: [{ delayMs: 2000, load: ({ calendar }) => calendar.loadCalendarEvents() }],
  async refreshOnReturn(services) {
    await reload(services);
    services.calendar.ensureLivePolling();
  },
  resetForPlaylist: reset,
  reloadForPlaylist: reload,
  resetForProfile: reset,
  reloadForProfile: reload,
  reloadForLanguage: reload,
  resetForAccount: ({ foundReminders }) => foundReminders.stopCatalogWatch(),
};
