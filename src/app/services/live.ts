import { DeviceEpg, type LiveServices, LiveView } from '#features/live';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends LiveServices {}
}

export default {
  liveView: (services) => new LiveView(services),
  deviceEpg: ({ platform, http, xtream, liveTv, playlists, playback, device }) =>
    new DeviceEpg({
      platform,
      http,
      xtream,
      liveTv,
      playlists,
      playback,
      device,
      locale: () => navigator.language,
    }),
} satisfies Builders<LiveServices>;
