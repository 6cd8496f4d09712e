import { appBuildNumber, isLowTierTv } from '#core/device_facts.ts';
import { recordEngagementSession } from '#core/services/engagement_session.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { PlayerScreen } from '#features/player';
import type { Services } from './services.ts';

const LISTS_DROPPED = 'oom_cache_purged_v1';
/** The player's code is fetched when the page is idle, and after this long at the latest. */
const PLAYER_PREFETCH_MS = 2000;
const WARM_UP_MS = 10_000;

/** What has to stand before the first screen is drawn. Nothing here waits for a network. */
export async function startUp(services: Services) {
  const { platform, environment, cacheManager, appLanguage, texts, session, profiles } = services;
  const { catalogueStart, hiddenCategories } = services;
  const restored =
    environment.hostedAuthConfigured && session.startSessionStore().catch(ignoreExpectedFailure);
  // Not awaited: long lists come while the first screen is drawn.
  void catalogueStart.showLastCatalogue(Promise.resolve(restored)).catch(ignoreExpectedFailure);
  // Without the cache everything is asked for anew; the next start opens a fresh one.
  const cache = cacheManager.initialize().catch(ignoreExpectedFailure);
  const { locale } = await platform.device.facts();
  const isClean = appLanguage.start(locale);
  await Promise.all([
    texts.changeLanguage(appLanguage.code),
    restored,
    cache.then(() => dropLargeLists(services)).catch(ignoreExpectedFailure),
    isClean,
  ]);
  profiles.loadActiveProfileIdAtStart();
  void hiddenCategories.loadHiddenCategories().catch(ignoreExpectedFailure);
}

/** What can wait until the first screen is there. */
export function startBackgroundWork(services: Services) {
  const { appUpdates, deepLinks, device, featureUsage, foreground, framesWorkers, images, navigator } =
    services;
  const { platform } = services;
  // With the places come all screens.
  void import('./places.ts').then(({ allPlaces }) => deepLinks.start(allPlaces.links));
  foreground.start();
  void appUpdates.startUpdateChecker();
  recordEngagementSession(platform.preferences);
  featureUsage.rememberInstallation(appBuildNumber(device));
  void warmUpServerCaches(services).catch(ignoreExpectedFailure);
  // Without libmpv the first player says so.
  platform.preparePlayers().catch(() => {});
  framesWorkers.prepare();
  requestIdleCallback(() => void PlayerScreen.preload(), { timeout: PLAYER_PREFETCH_MS });
  // There is no room for the pictures of two pages.
  const trim = () => images.clear();
  if (isLowTierTv(device)) navigator.observe({ didPush: trim, didPop: trim });
}

/** Earlier versions kept more than a small device can read back into memory. */
async function dropLargeLists({ cacheManager, device, platform: { preferences } }: Services) {
  if (device.performanceTier !== 'low' || preferences.getFlag(LISTS_DROPPED)) return;
  await cacheManager.deleteCachedByPrefix('cache_player_vod_movies_');
  await cacheManager.deleteCachedByPrefix('cache_player_series_');
  await preferences.set(LISTS_DROPPED, true);
}

/** The backend prepares what it will be asked for next. */
async function warmUpServerCaches({ http, session }: Services) {
  if (!session.hasSession()) return;
  await http.postAuthorized('/playlists/initialize-caches', undefined, { timeoutMs: WARM_UP_MS });
}
