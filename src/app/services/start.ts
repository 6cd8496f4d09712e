import { AskAgain } from '#core/ask_again.ts';
import { MINUTE_MS } from '#core/days.ts';
import { HIDDEN_KINDS } from '#features/catalogue';
import {
  ClientHealthReports,
  checkXtreamAccount,
  PlaylistHealthRefresher,
  PortalHighlights,
  playlistKey,
} from '#features/playlists';
import { showToast } from '#kit/overlays/toasts.ts';
import type { LifeCycle } from '../life_cycle.ts';
import { onIdChange } from '../on_id_change.ts';
import type { Builders, Services } from '../services.ts';
import { AppStart } from '../start/app_start.ts';
import { ColdStart } from '../start/cold_start.ts';
import { ColdStartProgress } from '../start/cold_start_progress.ts';

interface StartServices {
  readonly coldStartProgress: ColdStartProgress;
  readonly coldStart: ColdStart;
  readonly appStart: AppStart;
  /** Repeats the loads of a start that failed because of an outage. */
  readonly startRetry: AskAgain;
  readonly playlistHealth: PlaylistHealthRefresher;
  readonly clientHealth: ClientHealthReports;
  readonly portalHighlights: PortalHighlights;
}
declare module '../services.ts' {
  interface Services extends StartServices {}
}

/** Long enough to be read after the splash. */
const LOSS_SHOWN_MS = 10_000;

export default {
  coldStartProgress: () => new ColdStartProgress(),
  clientHealth: ({ http, playlists }) => new ClientHealthReports(http, playlists),
  portalHighlights(services) {
    const { http, portal, playlists, profiles, hiddenCategories, films, series } = services;
    const areListed = () =>
      films.knowledge !== 'loading' &&
      series.knowledge !== 'loading' &&
      films.items.length + series.items.length > 0;
    const portalHighlights = new PortalHighlights({
      profileId: () => profiles.active?.id ?? null,
      http,
      portal,
      playlists,
      hidden: (kind) => hiddenCategories.hidden(HIDDEN_KINDS[kind]),
      lists: () =>
        areListed()
          ? [films, series].map((list) => ({ titles: list.tiles(), categories: list.visibleCategories() }))
          : null,
    });
    for (const list of [films, series])
      onIdChange(
        list,
        () =>
          profiles.active && playlists.activePlaylist?.type === 'macPortal' && areListed() ? 'listed' : null,
        () => void sendHighlights(services),
      );
    return portalHighlights;
  },
  playlistHealth(services) {
    const { playlistService, playlists, activeProvider, clientHealth, platform, profiles } = services;
    const { portal, providerHealth } = services;
    const playlistHealth = new PlaylistHealthRefresher({
      playlists,
      activeProvider,
      service: playlistService,
      reports: clientHealth,
      portal,
      providerHealth,
      checkXtreamAccount: (login) => checkXtreamAccount(platform.http, login),
    });
    onIdChange(
      profiles,
      ({ active }) => active?.id,
      () => playlistHealth.resetPlaylistHealthThrottle(),
    );
    onIdChange(
      playlists,
      ({ activePlaylist }) => activePlaylist && playlistKey(activePlaylist),
      () => void playlistHealth.refreshPlaylistHealth(playlists.activePlaylist!.id),
    );
    providerHealth.subscribe(() => void playlistHealth.providerChanged());
    return playlistHealth;
  },
  coldStart: ({ coldStartProgress: progress, session, playlists, lifeCycles }) =>
    new ColdStart({ progress, session, playlists, loads: lifeCycles.startLoads }),
  startRetry: (services) => new AskAgain({ ask: () => services.appStart.loadAgain(), longestMs: MINUTE_MS }),
  appStart(services) {
    const { platform, environment, device, playlists, coldStart, coldStartProgress, playlistHealth } =
      services;
    const { session, profiles, onboarding, onboardingState, navigator, texts, featureHints } = services;
    const showLoss = (otherwise: 'AUTH_EXPIRED' | 'AUTH_FORGOTTEN' | 'AUTH_LOCKED') =>
      showToast(services, texts.t(environment.hasLostAccounts ? 'error.AUTH_LOST' : `error.${otherwise}`), {
        kind: 'error',
        durationMs: LOSS_SHOWN_MS,
      });
    return new AppStart({
      session,
      profiles,
      onboarding,
      onboardingState,
      isTvDevice: device.isTvDevice,
      openedAt: Date.now() - performance.now(),
      networkLinks: () => platform.device.networkLinks(),
      hasCachedPlaylists: () => playlists.hasCachedPlaylists(),
      async hasBackendAnswered() {
        await playlists.whenAnswered();
        if (!playlists.isConfirmed || playlists.areUnknown) return false;
        await profiles.loadMissing();
        return !profiles.hasError;
      },
      loadPlaylists: () => playlists.loadPlaylists({ force: true }),
      progress: coldStartProgress,
      startRetry: services.startRetry,
      fillStores: (decision) => coldStart.run(decision),
      restart: () => platform.surroundings.restart(),
      closePages() {
        while (navigator.canPop) navigator.pop();
        // It belongs to the shell, which closes too.
        featureHints.dismissFeatureHint();
      },
      onLeft(cause) {
        playlistHealth.resetPlaylistHealthThrottle();
        if (cause === 'refused') showLoss('AUTH_EXPIRED');
      },
      explainLoss() {
        void platform.secrets
          .areLocked()
          .catch(() => false) // then nothing is known of the keyring
          .then((isLocked) => showLoss(isLocked ? 'AUTH_LOCKED' : 'AUTH_FORGOTTEN'));
      },
    });
  },
} satisfies Builders<StartServices>;

/** Then the home is loaded again if the backend makes it of these titles. */
async function sendHighlights({ portalHighlights, playlists, homeFeed }: Services) {
  const isSent = await portalHighlights.send();
  const { feed } = homeFeed;
  if (isSent && (!playlists.hasFilmData || !feed || feed.isStandIn)) await homeFeed.renew();
}

export const lifeCycle: LifeCycle = {
  loadAtStart: [{ step: 'library', load: sendHighlights, isOptional: true }],
  refreshOnReturn: sendHighlights,
  async reloadForProfile(services) {
    await services.hiddenCategories.loadHiddenCategories();
    await sendHighlights(services);
  },
  reloadForPlaylist: sendHighlights,
  reloadAfter: [{ subjects: ['hiddenCategories'], reload: sendHighlights }],
};
