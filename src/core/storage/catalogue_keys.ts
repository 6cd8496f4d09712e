import type { TitleKind } from '../titles.ts';
import { type CacheType, cacheKey } from './cache_type.ts';

/** The kind of a list's entries. */
export type CatalogueKind = TitleKind | 'channel';

export const CATALOGUE_TYPES = {
  movie: 'playerVodMovies',
  series: 'playerSeries',
  channel: 'playerLiveChannels',
} satisfies Record<CatalogueKind, CacheType>;
const KINDS = Object.keys(CATALOGUE_TYPES) as CatalogueKind[];
const startOf = (kind: CatalogueKind) => cacheKey(CATALOGUE_TYPES[kind]);

/** Returns the kind of list that a key names, or null for keys whose values live in the box. */
export function catalogueKindOfKey(key: string): CatalogueKind | null {
  // The key of the series categories starts with the key prefix of the series list.
  if (key.startsWith(cacheKey('playerSeriesCategories'))) return null;
  return KINDS.find((kind) => key.startsWith(startOf(kind))) ?? null;
}

export const isCatalogueCacheKey = (key: string) => catalogueKindOfKey(key) !== null;

/** Whether a key with this prefix could name a list. */
export const canStartCatalogueKey = (prefix: string) =>
  KINDS.some((kind) => startOf(kind).startsWith(prefix) || prefix.startsWith(startOf(kind)));
