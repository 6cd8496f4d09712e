import { type CacheType, cacheKey } from './cache_type.ts';

export type CatalogKind = 'movies' | 'series' | 'channels';

export const CATALOGUE_TYPES = {
  movies: 'playerVodMovies',
  series: 'playerSeries',
  channels: 'playerLiveChannels',
} satisfies Record<CatalogKind, CacheType>;
const KINDS = Object.keys(CATALOGUE_TYPES) as CatalogKind[];
const startOf = (kind: CatalogKind) => cacheKey(CATALOGUE_TYPES[kind]);

/** What list a key names; null for all keys whose values live in the box. */
export function catalogKindOfKey(key: string): CatalogKind | null {
  // The categories of series begin like the series themselves.
  if (key.startsWith(cacheKey('playerSeriesCategories'))) return null;
  return KINDS.find((kind) => key.startsWith(startOf(kind))) ?? null;
}

export const isCatalogCacheKey = (key: string) => catalogKindOfKey(key) !== null;

/** Whether some key that begins so can name a list. */
export const canStartCatalogKey = (prefix: string) =>
  KINDS.some((kind) => startOf(kind).startsWith(prefix) || prefix.startsWith(startOf(kind)));
