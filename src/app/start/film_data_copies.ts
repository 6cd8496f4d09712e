import { cacheKey } from '#core/storage/cache_type.ts';
import type { Services } from '../services.ts';

const DATABASE = 'film_database';
/** Names, pictures, ids and platforms of titles, and the feeds that are made of them. */
const FILES = /^cache\/(tmdb_|title_identities|catalog_platforms_|explorer_all_snapshot|tv_agenda_snapshot)/;
const PREFERENCES = ['original_title_resolver_v1', 'original_title_art_v1'];

/**
 * Deletes what the device has learnt from a film database once another one is in use, because a key has
 * been added or removed. The playlists are among it: they say whether the database describes them. Call
 * it before anything is read.
 */
export async function forgetOtherFilmData({ platform, environment, cacheManager }: Services) {
  const { files, preferences } = platform;
  if (preferences.getText(DATABASE) === environment.tmdbUrl) return;
  const copies = (await files.list('cache/')).filter(({ path }) => FILES.test(path));
  await Promise.all([
    ...copies.map(({ path }) => files.delete(path)),
    ...PREFERENCES.map((key) => preferences.remove(key)),
    ...[cacheKey('playlists'), cacheKey('explorer')].map((key) => cacheManager.deleteCached(key)),
    cacheManager.deleteCachedByPrefix(cacheKey('calendar')),
  ]);
  await preferences.set(DATABASE, environment.tmdbUrl);
}
