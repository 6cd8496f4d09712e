/*
 * Checks how device locales and stored codes map to an offered language, then takes `AppLanguage`
 * through start, change and restart on a real `CacheManager`. Both starts share one platform and
 * cache, so preferences and cached entries carry over and the order of the steps matters.
 */
import { expect, it, onTestFinished } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { CacheManager } from '../storage/cache_manager.ts';
import { CatalogueFolder } from '../storage/catalogue_folder.ts';
import { AppLanguage, languageOfCode, languageOfDevice } from './app_language.ts';

// German is not offered and `C.UTF-8` is no valid locale, so both end at English. A Portuguese
// region other than BR gives `pt-PT`.
it.each([
  ['de-DE', 'en'],
  ['pt-BR', 'pt-BR'],
  ['pt-AO', 'pt-PT'],
  ['es-MX', 'es'],
  ['ar', 'ar'],
  ['C.UTF-8', 'en'],
])('a device that speaks %s gets %s', (locale, code) => expect(languageOfDevice(locale)).toBe(code));

it('knows stored codes only as they were written', () => {
  expect(['fr', 'fr-FR', 'pt', 'pt-BR', ''].map(languageOfCode)).toEqual([
    'fr',
    'en',
    'pt-PT',
    'pt-BR',
    'en',
  ]);
});

it('keeps the language that was chosen, and what is cached in the old one until it is replaced', async () => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const cache = new CacheManager({
    platform,
    catalogueFolder: new CatalogueFolder(platform.files),
    backendOrigin: 'https://one.example',
  });
  await cache.initialize();
  const shown: [texts: string, requests: string][] = [];
  const start = async () => {
    const language = new AppLanguage({
      platform,
      cache,
      async loadTexts(code) {
        if (code === 'ar') throw new Error('The file is gone.');
      },
      // Requests must never name another language than the one that the texts are in.
      showTexts: (code) => shown.push([code, language.code]),
    });
    await language.start('fr-CA');
    return language;
  };
  const kept = ['cache_playlists', 'cache_explorer', 'cache_calendar_1', 'cache_favorites_team'];
  await cache.setCached(kept[0]!, 1, 'playlists');
  await cache.setCached(kept[1]!, 1, 'explorer');
  await cache.setCached(kept[2]!, 1, 'calendar');
  await cache.setCached(kept[3]!, 1, 'favorites');
  const fresh = async () => {
    const data = await Promise.all(kept.map((key) => cache.getCached(key)));
    return kept.filter((_, at) => data[at] !== null);
  };

  const first = await start();
  expect([first.code, first.metadataLanguage]).toEqual(['fr', 'fr-FR']);
  // No language marker existed before this start, so nothing was outdated and only the marker `fr`
  // was written.
  expect(await fresh()).toEqual(kept);

  // Both calls wait for their texts, and by then `en` is no longer current, so it returns before
  // it touches `code` or the marker.
  await Promise.all([first.change('en'), first.change('es')]); // the last choice counts
  await expect(first.change('ar')).rejects.toThrow();
  expect([first.code, shown]).toEqual(['es', [['es', 'es']]]);
  // `cache_calendar_1` is outdated too, because entries are matched by prefix. Playlists are not
  // among the localised types.
  expect(await fresh()).toEqual(['cache_playlists']);
  expect(await cache.readCachedWithAge('cache_favorites_team')).toMatchObject({ data: 1, isOutdated: true });
  await cache.setCached('cache_explorer', 2, 'explorer');
  expect(await fresh()).toEqual(['cache_playlists', 'cache_explorer']);
  // The device still says `fr-CA`, so `es` can only come from the stored choice.
  expect((await start()).code).toBe('es');
});
