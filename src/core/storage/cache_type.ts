import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';

interface CacheRule {
  /** The key, or the prefix before the playlist or profile id. */
  key: string;
  ttl: number;
  /** An expired entry stays readable for up to a week, to be shown while it is refreshed. */
  isKept?: true;
  /**
   * What a viewer made, or a copy of it that is shown while the backend is away.
   * Clearing the cache spares it.
   */
  isPersonal?: true;
}
const RULES = {
  playlists: { key: 'cache_playlists', ttl: 15 * MINUTE_MS, isKept: true, isPersonal: true },
  explorer: { key: 'cache_explorer', ttl: 12 * HOUR_MS, isKept: true },
  playerLiveCategories: { key: 'cache_player_live_cats_', ttl: 6 * HOUR_MS, isKept: true },
  playerVodCategories: { key: 'cache_player_vod_cats_', ttl: 12 * HOUR_MS, isKept: true },
  playerSeriesCategories: { key: 'cache_player_series_cats_', ttl: 12 * HOUR_MS, isKept: true },
  playerLiveChannels: { key: 'cache_player_live_channels_', ttl: 2 * HOUR_MS, isKept: true },
  playerVodMovies: { key: 'cache_player_vod_movies_', ttl: 12 * HOUR_MS, isKept: true },
  playerSeries: { key: 'cache_player_series_', ttl: 12 * HOUR_MS, isKept: true },
  epgBatch: { key: 'cache_epg_batch_', ttl: 30 * MINUTE_MS },
  favorites: { key: 'cache_favorites_', ttl: 30 * MINUTE_MS, isPersonal: true },
  /** Whoever acts on it asks the backend first. While that is away, an old place is better than none. */
  watchProgress: { key: 'cache_watch_progress_', ttl: Number.POSITIVE_INFINITY, isPersonal: true },
  calendar: { key: 'cache_calendar_', ttl: 2 * HOUR_MS },
  monitoring: { key: 'cache_monitoring_', ttl: 5 * MINUTE_MS },
  pinnedChannels: { key: 'cache_pinned_channels_', ttl: 365 * DAY_MS, isPersonal: true },
  /** The backend does not know this order, so it could not be loaded again. */
  categoriesOrder: { key: 'cache_categories_order_', ttl: Number.POSITIVE_INFINITY, isPersonal: true },
} satisfies Record<string, CacheRule>;

export type CacheType = keyof typeof RULES;
const ruleOf = (type: CacheType): CacheRule => RULES[type];

/** Under this age an entry counts as fresh. */
export const ttlFor = (type: CacheType) => ruleOf(type).ttl;

/** The key of an entry; `id` names the playlist or profile, for the types that have one. */
export const cacheKey = (type: CacheType, id = '') => ruleOf(type).key + id;

/** The longest time that an old answer is still shown. */
export const KEPT_MS = 7 * DAY_MS;

/**
 * How old an entry is. What was saved at a time in the future, because the clock was ahead, has expired. Only what
 * lasts longer than any answer stays as good as new.
 */
export function ageOf(type: CacheType, savedAt: number, now: number) {
  const ageMs = Math.round(now - savedAt);
  // A disk on the network has a clock of its own.
  if (ageMs > -MINUTE_MS) return Math.max(0, ageMs);
  return ttlFor(type) > KEPT_MS ? 0 : ttlFor(type);
}

export function shouldDelete(type: CacheType, ageMs: number) {
  const { ttl, isKept } = ruleOf(type);
  return ageMs >= ttl && (!isKept || ageMs >= KEPT_MS);
}

export const isCacheType = (value: unknown): value is CacheType =>
  typeof value === 'string' && Object.hasOwn(RULES, value);

const PERSONAL_KEYS = Object.values<CacheRule>(RULES)
  .filter(({ isPersonal }) => isPersonal)
  .map(({ key }) => key);
export const isPersonalKey = (key: string) => PERSONAL_KEYS.some((start) => key.startsWith(start));

export const isCatalogueType = (type: CacheType) => type.startsWith('player');
