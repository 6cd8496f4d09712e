import { expect, it } from 'vitest';
import { cacheKey } from '#core/storage/cache_type.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { createServices } from '../services.ts';
import { startUp } from '../start_up.ts';

const FILM = {
  kind: 'movie',
  tmdbId: null,
  title: 'It',
  listedName: 'It',
  year: 2017,
  item: { playlistId: 'own', id: '1' },
} as const;
const WRONG_ID = 93_000_007;

it('forgets what it has learnt from a film database once another one is used', async () => {
  let disk: { data?: string } = {};
  /** Starts with that database. Says what is known from earlier, and learns it if nothing is. */
  const start = async (KORVELLO_TMDB_URL: string) => {
    const platform = await createTestPlatform({ ...disk, launch: { settings: { KORVELLO_TMDB_URL } } });
    disk = { data: platform.data };
    const { services, dispose } = await createServices(platform);
    await startUp(services);
    const { shownTitles, originalTitles, homeSnapshot, cacheManager } = services;
    await Promise.all([shownTitles.warmUp(), originalTitles.load()]);
    const known = [
      shownTitles.tmdbIdOf(FILM),
      originalTitles.originalTitleFor(WRONG_ID, 'movie'),
      await homeSnapshot.readHomeSnapshot('home'),
      await cacheManager.getCached(cacheKey('explorer')),
    ];
    const identities = { '["own","movie","It",2017]': WRONG_ID };
    await platform.files.write(
      'cache/title_identities.json',
      new TextEncoder().encode(JSON.stringify(identities)),
    );
    await platform.preferences.set('original_title_resolver_v1', `{"movie:${WRONG_ID}":"The Tailor"}`);
    await homeSnapshot.writeHomeSnapshot({ heroes: [] }, 'home');
    await cacheManager.setCached(cacheKey('explorer'), 'feed', 'explorer');
    dispose();
    await platform.stop();
    return known;
  };
  const learnt = [WRONG_ID, 'The Tailor', { heroes: [] }, 'feed'];
  const nothing = [null, null, null, null];
  expect(await start('https://demo.example')).toEqual(nothing);
  expect(await start('https://demo.example')).toEqual(learnt);
  expect(await start('https://real.example')).toEqual(nothing);
  expect(await start('https://real.example')).toEqual(learnt);
});
