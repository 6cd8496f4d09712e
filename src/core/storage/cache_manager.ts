import type { Box, Platform } from '#platform/platform.ts';
import { createLog } from '../log.ts';
import { ignoreExpectedFailure, toFailure } from '../services/failure.ts';
import { readBoxKey } from './box_key.ts';
import {
  ageOf,
  type CacheType,
  cacheKey,
  isCacheType,
  isCatalogueType,
  isPersonalKey,
  shouldDelete,
  ttlFor,
} from './cache_type.ts';
import type { CatalogueFolder } from './catalogue_folder.ts';
import { isCatalogueCacheKey } from './catalogue_keys.ts';

const log = createLog('CacheManager');
const BOX = 'korvello_cache';
const BOX_KEY = 'hive_encryption_key';
/** Serves while the system keyring is locked, and with it the key of the other box. */
const SECOND_BOX = 'korvello_cache_second';
const SECOND_BOX_KEY = 'hive_encryption_key_second';
/** Increase it when lists of the catalogue have to be read anew, because names are read in another way. */
const SCHEMA_VERSION = 4;
/** The key prefix of download records, which live in the same box and are never purged. */
export const DOWNLOAD_ENTRY_PREFIX = 'download_entry_';
export const SCHEMA_MARKER = '_cache_schema_version';
export const ENVIRONMENT_MARKER = '_cache_env_stamp';
export const LOCALE_MARKER = '_cache_locale_stamp';
/** In the second box: an account's data were cleared, which the first box still has. */
const CLEARED_MARKER = '_cache_cleared';

interface CachedData {
  type: CacheType;
  data: unknown;
  savedAt: number;
  /** Not fresh any more, whatever its age. */
  isOutdated?: boolean;
}
export interface CacheManagerOptions {
  platform: Pick<Platform, 'boxes' | 'secrets'>;
  catalogueFolder: CatalogueFolder;
  /** The backend that the cached responses come from. Those of another backend are dropped. */
  backendOrigin: string;
  now?: () => number;
}

/**
 * Caches responses in one encrypted box, each with the time to live of its type. When the box cannot be
 * opened, reads find nothing and writes do nothing.
 */
export class CacheManager {
  hits = 0;
  misses = 0;
  writes = 0;
  readonly #platform: CacheManagerOptions['platform'];
  readonly #folder: CatalogueFolder;
  readonly #backendOrigin: string;
  readonly #now: () => number;
  #opening: Promise<Box> | null = null;
  #isSecond = false;
  /** The updates in progress by key. Writing or removing the entry cancels its update. */
  readonly #updates = new Map<string, symbol>();

  constructor({ platform, catalogueFolder, backendOrigin, now = Date.now }: CacheManagerOptions) {
    this.#platform = platform;
    this.#folder = catalogueFolder;
    this.#backendOrigin = backendOrigin;
    this.#now = now;
  }

  /** Fails when the box cannot be opened. */
  async initialize() {
    this.#opening ??= this.#openBox().then(async (box) => {
      await this.#tidy(box);
      return box;
    });
    await this.#opening;
  }

  /** The box, or null when it could not be opened. */
  async ensureCacheOpen(): Promise<Box | null> {
    if (!this.#opening) throw new Error("CacheManager non initialisé. Appelez initialize() d'abord.");
    return this.#opening.catch(() => null);
  }

  /** The stored data while they are fresh, else null. */
  async getCached(key: string, { ignoreExpiry = false } = {}): Promise<unknown> {
    const entry = await this.#read(key);
    if (entry && (ignoreExpiry || (!entry.isOutdated && this.#ageOf(entry) < ttlFor(entry.type)))) {
      this.hits++;
      return entry.data;
    }
    this.misses++;
    if (entry && this.#isTooOld(entry))
      await this.#update(key, (box, current) => this.#isTooOld(current) && box.remove(key));
    return null;
  }

  /** Returns the entry even when it has expired. */
  async readCachedWithAge(key: string) {
    const entry = await this.#read(key);
    return entry && { ageMs: this.#ageOf(entry), isOutdated: entry.isOutdated, data: entry.data };
  }

  /** Resolves when written. */
  async setCached(key: string, data: unknown, type: CacheType) {
    const entry: CachedData = { type, data, savedAt: this.#now() };
    await this.#inBox(async (box) => {
      this.#updates.delete(key);
      await box.put(key, entry);
      this.writes++;
    });
  }

  async deleteCached(key: string) {
    if (isCatalogueCacheKey(key)) await this.#folder.deleteCatalogueFile(key);
    await this.#remove([key]);
  }

  /** Returns the number of entries deleted. Matching catalogue files are deleted too, but not counted. */
  async deleteCachedByPrefix(prefix: string) {
    await this.#folder.deleteCatalogueFilesByPrefix(prefix);
    const keys = (await this.#entryKeys()).filter((key) => key.startsWith(prefix));
    return this.#remove(keys);
  }

  /** Deletes everything but the records of downloads. */
  async clear() {
    await this.deleteCachedByPrefix('');
    await this.#inBox(async (box) => this.#isSecond && box.put(CLEARED_MARKER, 1));
  }

  /** These entries can be shown as long as before, but the next load replaces them. */
  async outdateCachedByPrefix(prefix: string) {
    const keys = (await this.#entryKeys()).filter((key) => key.startsWith(prefix));
    for (const key of keys)
      await this.#update(key, (box, entry) => box.put(key, { ...entry, isOutdated: true }));
  }

  /** Deletes what can be fetched again, except for this playlist's lists. What belongs to a viewer stays. */
  async clearCacheExceptFor(playlistId: string) {
    await this.#folder.deleteListsOfOthers(playlistId);
    const keys = await this.#entryKeys();
    await this.#remove(keys.filter((key) => !isPersonalKey(key) && !key.endsWith(playlistId)));
  }

  async allCacheKeys() {
    return (await this.#inBox((box) => box.keys())) ?? [];
  }

  async readMarker(key: string): Promise<string | number | null> {
    const value = await this.#inBox((box) => box.get(key));
    return typeof value === 'string' || typeof value === 'number' ? value : null;
  }

  async writeMarker(key: string, value: string | number) {
    await this.#inBox((box) => box.put(key, value));
  }

  /** Older versions kept catalogue lists in the box. Returns such a list and removes it. */
  async takeLegacyCatalogueList(key: string) {
    const entry = this.#opening && (await this.#read(key));
    if (!entry) return null;
    await this.#remove([key]);
    await this.maintainCacheBox();
    return Array.isArray(entry.data) ? { list: entry.data as unknown[], savedAt: entry.savedAt } : null;
  }

  /** Gives back free space, once the large lists of older versions are gone. */
  async maintainCacheBox() {
    if ((await this.allCacheKeys()).some(isCatalogueCacheKey)) return;
    // In the background; what is not compacted now is compacted next time.
    void this.#inBox((box) => box.compact()).catch(() => {});
  }

  /**
   * Deletes the lists and categories of inactive playlists. Returns how many entries and files were deleted.
   */
  async purgeInactivePlaylistCatalogues(activePlaylistId: string) {
    const outdated: string[] = [];
    for (const key of await this.#entryKeys()) {
      if (key.endsWith(activePlaylistId)) continue;
      const entry = await this.#read(key);
      if (!entry || !isCatalogueType(entry.type)) continue;
      if (isCatalogueCacheKey(key) || this.#ageOf(entry) >= ttlFor(entry.type)) outdated.push(key);
    }
    const removed = await this.#remove(outdated);
    await this.maintainCacheBox();
    return removed + (await this.#folder.sweepCatalogueFiles(activePlaylistId));
  }

  async #openBox() {
    const { boxes, secrets } = this.#platform;
    try {
      this.#isSecond = await secrets.areLocked();
      if (this.#isSecond) return await boxes.open(SECOND_BOX, await readBoxKey(secrets, SECOND_BOX_KEY));
      const box = await boxes.open(BOX, await readBoxKey(secrets, BOX_KEY));
      if (await secrets.read(SECOND_BOX_KEY)) await this.#takeSecondBox(box);
      return box;
    } catch (error) {
      log('❌ cache not opened:', error);
      throw error;
    }
  }

  /** Moves what was stored while the keyring was locked. It is newer than what this box has. */
  async #takeSecondBox(box: Box) {
    const { boxes, secrets } = this.#platform;
    const second = await boxes.open(SECOND_BOX, await readBoxKey(secrets, SECOND_BOX_KEY));
    const keys = await second.keys();
    if (keys.includes(CLEARED_MARKER)) await box.remove(...(await box.keys()));
    for (const key of keys) if (key !== CLEARED_MARKER) await box.put(key, await second.get(key));
    await second.remove(...keys);
    await secrets.delete(SECOND_BOX_KEY);
  }

  /** Removes what is too old, or comes from an older version or another backend. */
  async #tidy(box: Box) {
    try {
      const keys = (await box.keys()).filter(isEntryKey);
      const entries = await Promise.all(keys.map((key) => readEntry(box, key)));
      const outdated = new Set(keys.filter((_, i) => entries[i] && this.#isTooOld(entries[i])));
      const version = Number((await box.get(SCHEMA_MARKER)) ?? 0);
      if (version < SCHEMA_VERSION) {
        outdated.add(cacheKey('playlists'));
        await this.#folder.outdateLists();
      }
      const filledFrom = await box.get(ENVIRONMENT_MARKER);
      if (filledFrom !== undefined && filledFrom !== this.#backendOrigin) {
        outdated.add(cacheKey('playlists')).add(cacheKey('explorer'));
        for (const key of keys) if (key.startsWith('cache_calendar')) outdated.add(key);
      }
      if (outdated.size > 0) await box.remove(...outdated);
      if (version < SCHEMA_VERSION) await box.put(SCHEMA_MARKER, SCHEMA_VERSION);
      if (filledFrom !== this.#backendOrigin) await box.put(ENVIRONMENT_MARKER, this.#backendOrigin);
    } catch (error) {
      // The box is open and can be used; the next start tidies up.
      log('not cleaned up:', toFailure(error).code);
    }
  }

  /** Null when there is no box. */
  async #inBox<T>(use: (box: Box) => Promise<T>): Promise<T | null> {
    const box = await this.ensureCacheOpen();
    return box && use(box);
  }

  #read(key: string) {
    return this.#inBox((box) => readEntry(box, key));
  }

  /** Reads an entry and changes it, unless it has been written or removed since it was read. */
  async #update(key: string, change: (box: Box, entry: CachedData) => unknown) {
    const update = Symbol(key);
    this.#updates.set(key, update);
    const entry = await this.#read(key);
    await this.#inBox(async (box) => {
      if (this.#updates.get(key) !== update) return;
      this.#updates.delete(key);
      if (entry) await change(box, entry);
    });
  }

  async #remove(keys: string[]) {
    if (keys.length === 0) return 0;
    const removed = await this.#inBox(async (box) => {
      for (const key of keys) this.#updates.delete(key);
      await box.remove(...keys);
      return keys.length;
    });
    return removed ?? 0;
  }

  async #entryKeys() {
    return (await this.allCacheKeys()).filter(isEntryKey);
  }

  #isTooOld(entry: CachedData) {
    return shouldDelete(entry.type, this.#ageOf(entry));
  }

  #ageOf({ type, savedAt }: CachedData) {
    return ageOf(type, savedAt, this.#now());
  }
}

/** Neither a marker nor a download record. */
const isEntryKey = (key: string) => !key.startsWith('_') && !key.startsWith(DOWNLOAD_ENTRY_PREFIX);

async function readEntry(box: Box, key: string): Promise<CachedData | null> {
  // A failed read counts as a cache miss.
  const value = (await box.get(key).catch(ignoreExpectedFailure)) as Partial<CachedData> | undefined;
  const isEntry = isCacheType(value?.type) && typeof value.savedAt === 'number';
  return isEntry ? (value as CachedData) : null;
}
