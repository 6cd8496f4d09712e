import { type CacheType, cacheKey } from './cache_type.ts';

export type CatalogKind = 'movies' | 'series' | 'channels';

export const CATALOGUE_TYPES = {
  movies: 'playerVodMovies',
  series: 'playerSeries',
  channels: 'playerLiveChannels',
} satisfies Record<CatalogKind, CacheType>;
const KINDS = Object.keys(CATALOGUE_TYPES) as CatalogKind[];
const startOf = (kind: CatalogKind) => cacheKey(CATALOGUE_TYPES[kind]);

/** Returns the kind of list that a key names, or null for keys whose values live in the box. */
export function catalogKindOfKey(key: string): CatalogKind | null {
  // The key of the series categories starts with the key prefix of the series list.
  if (key.startsWith(cacheKey('playerSeriesCategories'))) return null;
  return KINDS.find((kind) => key.startsWith(startOf(kind))) ?? null;
}

export const isCatalogCacheKey = (key: string) => catalogKindOfKey(key) !== null;

/** Whether a key with this prefix could name a list. */
export const canStartCatalogKey = (prefix: string) =>
  KINDS.some((kind) => startOf(kind).startsWith(prefix) || prefix.startsWith(startOf(kind)));
