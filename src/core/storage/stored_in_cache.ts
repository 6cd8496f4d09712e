import type { StoredCopy } from '../resource.ts';
import type { CacheManager } from './cache_manager.ts';
import { type CacheType, cacheKey, shouldDelete } from './cache_type.ts';

interface StoredInCacheOptions<Value, Scope> {
  /** What follows the type's key prefix. Types with a single entry leave it out. */
  id?: (scope: Scope) => string;
  /** Parses the stored JSON. Null means that it is unreadable. */
  read: (json: unknown) => Value | null;
  /** Needed only when the value is not plain JSON. */
  write?: (value: Value) => unknown;
}

/**
 * Keeps a `Resource` in the cache box. The scope is stored with the value, and a copy
 * from another scope is ignored.
 */
export function storedInCache<Value, Scope>(
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached'>,
  type: CacheType,
  { id, read, write = (value) => value }: StoredInCacheOptions<Value, Scope>,
): StoredCopy<Value, Scope> {
  return {
    async read(scope) {
      const entry = await cache.readCachedWithAge(cacheKey(type, id?.(scope)));
      if (!entry || shouldDelete(type, entry.ageMs)) return null;
      const copy = entry.data as { scope?: unknown; value?: unknown } | null;
      const value = copy?.scope === JSON.stringify(scope) ? read(copy.value) : null;
      return value === null
        ? null
        : { value, ageMs: entry.isOutdated ? Number.POSITIVE_INFINITY : entry.ageMs };
    },
    write: (scope, value) =>
      cache.setCached(
        cacheKey(type, id?.(scope)),
        { scope: JSON.stringify(scope), value: write(value) },
        type,
      ),
  };
}
