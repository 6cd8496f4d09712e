import { PlaylistHealthRefresher } from '../../features/monitoring/index.ts';
import { showErrorToast } from '../../ui/kit/overlays/toasts.ts';
import type { Builders, Services } from '../services.ts';
import { AppStart } from '../start/app_start.ts';
import { ColdStart, type ColdStartLoads } from '../start/cold_start.ts';
import { ColdStartProgress } from '../start/cold_start_progress.ts';

interface StartServices {
  readonly coldStartProgress: ColdStartProgress;
  readonly coldStart: ColdStart;
  readonly appStart: AppStart;
  readonly playlistHealth: PlaylistHealthRefresher;
}
declare module '../services.ts' {
  interface Services extends StartServices {}
}

/** Features that have something to show on the first screens add it here. */
const coldStartLoads = ({ featureFlags }: Services): ColdStartLoads => ({
  profile: [],
  library: [],
  personalData: [],
  finalize: [{ load: () => featureFlags.loadFeatureFlags(), isOptional: true }],
});

export default {
  coldStartProgress: () => new ColdStartProgress(),
  playlistHealth: ({ playlistService, playlists }) => new PlaylistHealthRefresher(playlistService, playlists),
  coldStart(services) {
    const { coldStartProgress: progress, session, playlists, playlistHealth } = services;
    return new ColdStart({ progress, session, playlists, playlistHealth, loads: coldStartLoads(services) });
  },
  appStart(services) {
    const { platform, device, playlists, coldStart, coldStartProgress, playlistHealth } = services;
    const { session, profiles, onboarding, onboardingState, navigator, texts } = services;
    return new AppStart({
      ...{ session, profiles, onboarding, onboardingState },
      isTvDevice: device.isTvDevice,
      openedAt: Date.now() - performance.now(),
      networkLinks: () => platform.device.networkLinks(),
      hasCachedPlaylists: () => playlists.hasCachedPlaylists(),
      progress: coldStartProgress,
      fillProviders: (decision) => coldStart.run(decision),
      onLeft(cause) {
        playlistHealth.resetPlaylistHealthThrottle();
        while (navigator.canPop) navigator.pop();
        if (cause === 'refused') showErrorToast(services, texts.t('error.AUTH_EXPIRED'));
      },
    });
  },
} satisfies Builders<StartServices>;
