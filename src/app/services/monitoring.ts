import { openFeedbackScreen, openTvFeedback } from '#features/engagement';
import {
  ContentSpeedReporter,
  MonitoringService,
  type MonitoringServices,
  PlaylistMonitors,
} from '#features/monitoring';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends MonitoringServices {}
}

export default {
  monitoringService: ({ http }) => new MonitoringService(http),
  playlistMonitors: ({
    monitoringService,
    films,
    catalogueMatcher,
    playlistService,
    playlists,
    cacheManager,
    appLanguage,
    catalogueFolder,
  }) =>
    new PlaylistMonitors({
      async listsReadAt(playlistId) {
        const age = await catalogueFolder.newestListAge(playlistId);
        return age === null ? 0 : Date.now() - age;
      },
      language: () => appLanguage.code,
      service: monitoringService,
      reporter: new ContentSpeedReporter(monitoringService, films, catalogueMatcher),
      playlistService,
      playlists,
      cache: cacheManager,
    }),
  monitoringLinks: ({ device }) => ({
    openFeedback: (screen) => void (device.isTvDevice ? openTvFeedback(screen) : openFeedbackScreen(screen)),
  }),
} satisfies Builders<MonitoringServices>;

export const lifeCycle: LifeCycle = {
  reloadAfter: [
    { subjects: ['language'], reload: ({ playlistMonitors }) => playlistMonitors.reloadForLanguage() },
  ],
  resetForAccount: ({ playlistMonitors }) => playlistMonitors.dispose(),
};
