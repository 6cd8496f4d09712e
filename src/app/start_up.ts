import { appBuildNumber, isLowTierTv } from '#core/device_facts.ts';
import { recordEngagementSession } from '#core/services/engagement_session.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { PlayerScreen } from '#features/player';
import { preloadTitlePages } from '#features/titles';
import { loadCode } from '#platform/known_host.ts';
import type { Services } from './services.ts';
import { forgetOtherFilmData } from './start/film_data_copies.ts';

const LISTS_DROPPED = 'oom_cache_purged_v1';
/** The player's code is fetched when the page is idle, and after this long at the latest. */
const PLAYER_PREFETCH_MS = 2000;
const WARM_UP_MS = 10_000;
const NAMES_MS = 100;

/** Prepares what the first screen needs. Nothing here waits for the network. */
export async function startUp(services: Services) {
  const { platform, environment, cacheManager, appLanguage, texts, session, profiles } = services;
  const { catalogueStart, hiddenCategories, playlistSwitcher } = services;
  playlistSwitcher.start();
  // If the cache cannot be opened, everything is requested from the network; the next
  // start creates a new cache.
  const cache = cacheManager.initialize().catch(ignoreExpectedFailure);
  await forgetOtherFilmData(services).catch(ignoreExpectedFailure);
  const restored =
    environment.hostedAuthConfigured && session.startSessionStore().catch(ignoreExpectedFailure);
  // Not awaited: long lists come while the first screen is drawn.
  void catalogueStart.showLastCatalogue(Promise.resolve(restored)).catch(ignoreExpectedFailure);
  const { locale } = await platform.device.facts();
  const isLanguageReady = appLanguage.start(locale);
  await Promise.all([
    texts.changeLanguage(appLanguage.code),
    restored,
    cache.then(() => dropLargeLists(services)).catch(ignoreExpectedFailure),
    isLanguageReady,
    // Otherwise the first tiles would show the playlist's names, and a film once for each of its languages.
    // A slow disk is not waited for: those names are drawn when they come.
    waitAtMost(NAMES_MS, services.shownTitles.warmUp(), undefined),
    !services.device.isTvDevice && services.downloads.init(),
  ]);
  profiles.loadActiveProfileIdAtStart();
  void hiddenCategories.loadHiddenCategories().catch(ignoreExpectedFailure);
}

/** Starts the work that can wait until the first screen is shown. */
export function startBackgroundWork(services: Services) {
  const { appUpdates, deepLinks, device, featureUsage, foreground, framesWorkers, images, navigator } =
    services;
  const { platform, refreshActivity } = services;
  // Imported lazily, because the places import every feature.
  void loadCode(() => import('./places.ts')).then(({ allPlaces }) => deepLinks.start(allPlaces.links));
  foreground.start();
  refreshActivity.start();
  void appUpdates.startUpdateChecker();
  recordEngagementSession(platform.preferences);
  featureUsage.rememberInstallation(appBuildNumber(device));
  void warmUpServerCaches(services).catch(ignoreExpectedFailure);
  framesWorkers.prepare();
  requestIdleCallback(() => void PlayerScreen.preload(), { timeout: PLAYER_PREFETCH_MS });
  requestIdleCallback(() => preloadTitlePages(device.isTvDevice));
  // A low-end television has no memory for the pictures of two pages.
  const trim = () => images.clear();
  if (isLowTierTv(device)) navigator.observe({ didPush: trim, didPop: trim });
}

/** Earlier versions cached lists that are too large for a small device to read back into memory. */
async function dropLargeLists({ cacheManager, device, platform: { preferences } }: Services) {
  if (device.performanceTier !== 'low' || preferences.getFlag(LISTS_DROPPED)) return;
  await cacheManager.deleteCachedByPrefix('cache_player_vod_movies_');
  await cacheManager.deleteCachedByPrefix('cache_player_series_');
  await preferences.set(LISTS_DROPPED, true);
}

/** Lets the backend fill its caches for the requests that follow. */
async function warmUpServerCaches({ http, session }: Services) {
  if (!session.hasSession()) return;
  await http.post('/playlists/initialize-caches', undefined, { timeoutMs: WARM_UP_MS });
}
