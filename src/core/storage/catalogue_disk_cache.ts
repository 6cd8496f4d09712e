import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { createLog } from '../log.ts';
import { toFailure } from '../services/failure.ts';
import { Turns } from '../turns.ts';
import type { Work } from '../workers/work.ts';
import type { CacheManager } from './cache_manager.ts';
import { shouldDelete } from './cache_type.ts';
import type { CatalogueFolder } from './catalogue_folder.ts';
import type { CatalogueJobs, ItemForms } from './catalogue_jobs.ts';
import { CATALOGUE_TYPES, type CatalogueKind, catalogueKindOfKey } from './catalogue_keys.ts';
import { packedPathOf } from './packed_list.ts';
import { type ListUnderWay, readListHere } from './urgent_list.ts';

const log = createLog('CatalogueDiskCache');
/** Sending this many to a worker takes a few milliseconds; four times as many took over 50 on a busy machine. */
const ITEMS_A_CHUNK = 1000;

export interface CatalogueDiskCacheOptions<Items extends Record<CatalogueKind, unknown>> {
  files: Files;
  folder: CatalogueFolder;
  /** Still holds the lists of older versions. */
  cacheManager: Pick<CacheManager, 'takeLegacyCatalogueList'>;
  work: Work<CatalogueJobs>;
  /** Needed to read urgent lists on the page's thread. */
  forms?: ItemForms<Items>;
  /** A read that start-up began before this cache existed. */
  underWay?: ListUnderWay<Items[CatalogueKind]> | null;
  now?: () => number;
}

/** Keeps the catalogue's lists in files. Never throws: a list that cannot be stored is fetched again. */
export class CatalogueDiskCache<Items extends Record<CatalogueKind, unknown>> {
  readonly #files: Files;
  readonly #folder: CatalogueFolder;
  readonly #cacheManager: CatalogueDiskCacheOptions<Items>['cacheManager'];
  readonly #work: Work<CatalogueJobs>;
  readonly #forms: ItemForms<Items> | undefined;
  #underWay: ListUnderWay<Items[CatalogueKind]> | null;
  readonly #now: () => number;
  /** Operations on the same key run in sequence. */
  readonly #turns = new Turns();

  constructor(options: CatalogueDiskCacheOptions<Items>) {
    const { files, folder, cacheManager, work, forms, underWay = null, now = Date.now } = options;
    this.#files = files;
    this.#folder = folder;
    this.#cacheManager = cacheManager;
    this.#work = work;
    this.#forms = forms;
    this.#underWay = underWay;
    this.#now = now;
  }

  /**
   * Returns null when no list is young enough. `limit` truncates the list while it is read. An urgent list is read on
   * the page's thread in short steps, which takes half the time of a worker.
   */
  async readCatalogueDiskCache<Kind extends CatalogueKind>(
    key: string,
    kind: Kind,
    maxAgeMs: number,
    { limit = null, isUrgent = false }: { limit?: number | null; isUrgent?: boolean } = {},
  ): Promise<{ ageMs: number; items: Items[Kind][] } | null> {
    try {
      const path = this.#folder.catalogueFilePath(key);
      const ageMs = await this.#folder.catalogueCacheFileAge(key);
      if (ageMs === null) return await this.#moveFromBox(key, kind, maxAgeMs, limit);
      if (ageMs < maxAgeMs) {
        const items = await (isUrgent && this.#forms
          ? this.#readHere(path, kind, this.#forms)
          : this.#read(path, kind, limit));
        if (items) return { ageMs, items };
        await this.#folder.deleteList(path);
      } else if (shouldDelete(CATALOGUE_TYPES[kind], ageMs)) await this.#folder.deleteList(path);
    } catch (error) {
      // The host is gone or the file was deleted meanwhile: the list is fetched again.
      log(`not read (${kind}):`, toFailure(error).code);
    }
    return null;
  }

  /** Replaces the list of that key; an empty one leaves it as it is. */
  async writeList<Kind extends CatalogueKind>(key: string, items: readonly Items[Kind][]) {
    if (items.length === 0) return;
    const generation = this.#folder.writeGeneration;
    await this.#turns.take(key, async () => {
      const stagedPath = this.#folder.stagingPath(key);
      try {
        await this.#write(stagedPath, catalogueKindOfKey(key), items, generation);
      } catch (error) {
        log('not written:', toFailure(error).code);
        return this.#folder.discardStagedFile(stagedPath);
      }
      await this.#commit(stagedPath, key, generation);
    });
  }

  /** For lists that a worker has written itself, to the folder's `stagingPath`. `generation` is from before it began. */
  commitStagedFile(stagedPath: FilePath, key: string, generation = this.#folder.writeGeneration) {
    return this.#turns.take(key, () => this.#commit(stagedPath, key, generation));
  }

  /** Puts a list in its place, and then its packed copy if its kind has one. */
  async #commit(stagedPath: FilePath, key: string, generation: number) {
    const path = this.#folder.catalogueFilePath(key);
    await this.#folder.commit(stagedPath, path, generation);
    const kind = catalogueKindOfKey(key);
    if (!kind || !this.#forms?.[kind].packed || generation !== this.#folder.writeGeneration) return;
    const stagedCopy = this.#folder.stagingPath(key);
    try {
      await this.#work.run('packCatalogueList', { path, kind, stagedPath: stagedCopy });
    } catch (error) {
      log('not copied:', toFailure(error).code);
      return this.#folder.discardStagedFile(stagedCopy);
    }
    await this.#folder.commit(stagedCopy, packedPathOf(path), generation);
  }

  async #read<Kind extends CatalogueKind>(path: FilePath, kind: Kind, limit: number | null) {
    const { items, answer } = await this.#work.list('readCatalogueList', { path, kind, limit });
    return answer ? (items as Items[Kind][]) : null;
  }

  #readHere<Kind extends CatalogueKind>(path: FilePath, kind: Kind, forms: ItemForms<Items>) {
    const underWay = this.#underWay;
    this.#underWay = null;
    return underWay?.path === path
      ? (underWay.items as Promise<Items[Kind][] | null>)
      : readListHere(this.#files, path, forms[kind]);
  }

  async #write(
    path: FilePath,
    kind: CatalogueKind | null,
    items: readonly unknown[],
    generation = this.#folder.writeGeneration,
  ) {
    for (let from = 0; from < items.length; from += ITEMS_A_CHUNK) {
      if (generation !== this.#folder.writeGeneration) return;
      const to = from + ITEMS_A_CHUNK;
      await this.#work.run('writeCatalogueList', {
        path,
        kind,
        json: JSON.stringify(items.slice(from, to)),
        isFirst: from === 0,
        isLast: to >= items.length,
      });
    }
  }

  async #moveFromBox<Kind extends CatalogueKind>(
    key: string,
    kind: Kind,
    maxAgeMs: number,
    limit: number | null,
  ) {
    const legacy = await this.#cacheManager.takeLegacyCatalogueList(key);
    if (!legacy?.list.length) return null;
    const ageMs = this.#now() - legacy.savedAt;
    if (shouldDelete(CATALOGUE_TYPES[kind], ageMs)) return null;

    const generation = this.#folder.writeGeneration;
    const stagedPath = this.#folder.stagingPath(key);
    await this.#write(stagedPath, null, legacy.list, generation);
    await this.#files.touch(stagedPath, legacy.savedAt);
    const items = await this.#read(stagedPath, kind, limit);
    if (!items) {
      await this.#folder.discardStagedFile(stagedPath);
      return null;
    }
    await this.#commit(stagedPath, key, generation);
    return ageMs < maxAgeMs ? { ageMs, items } : null;
  }
}
