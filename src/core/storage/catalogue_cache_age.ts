import type { CacheManager } from './cache_manager.ts';
import { cacheKey } from './cache_type.ts';
import type { CatalogueFolder } from './catalogue_folder.ts';

/** The two parts of a playlist that grow old at their own pace: live television, and films and series. */
export type RefreshBucket = 'live6h' | 'catalogue12h';

/**
 * Returns the age of a playlist's cached data, measured on one list per bucket, or
 * null when nothing is cached.
 */
export async function catalogueCacheAge(
  bucket: RefreshBucket,
  playlistId: string | null,
  { cacheManager, catalogueFolder }: { cacheManager: CacheManager; catalogueFolder: CatalogueFolder },
) {
  if (!playlistId) return null;
  const key = cacheKey(bucket === 'live6h' ? 'playerLiveCategories' : 'playerVodMovies', playlistId);
  const fileAgeMs = bucket === 'catalogue12h' ? await catalogueFolder.catalogueCacheFileAge(key) : null;
  if (fileAgeMs !== null) return fileAgeMs;
  // A cache that was never opened has nothing.
  const entry = await cacheManager.readCachedWithAge(key).catch(() => null);
  return entry?.ageMs ?? null;
}
