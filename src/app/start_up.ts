import { toFailure } from '../core/services/failure.ts';
import type { Services } from './services.ts';

/** What has to stand before the first screen is drawn. Nothing here waits for a network. */
export async function startUp(services: Services) {
  const { platform, environment, cacheManager, appLanguage, texts, session } = services;
  // Without the cache everything is asked for anew; the next start opens a fresh one.
  const cache = cacheManager.initialize().catch(toFailure);
  const { locale } = await platform.device.facts();
  const isClean = appLanguage.start(locale);
  await Promise.all([
    texts.changeLanguage(appLanguage.code),
    environment.hostedAuthConfigured && session.startSessionStore().catch(toFailure),
    cache,
    isClean,
  ]);
}
