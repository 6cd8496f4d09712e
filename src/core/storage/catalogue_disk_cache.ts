import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { createLog } from '../log.ts';
import { isObject } from '../read_values.ts';
import { toFailure } from '../services/failure.ts';
import { TimeSlices } from '../time_slices.ts';
import { Turns } from '../turns.ts';
import type { Work } from '../workers/work.ts';
import type { CacheManager } from './cache_manager.ts';
import { ageOf } from './cache_type.ts';
import type { CatalogueFolder } from './catalogue_folder.ts';
import { CATALOGUE_TYPES, type CatalogueKind, catalogueKindOfKey } from './catalogue_keys.ts';
import { endingIn, endingPiece, type ListEnding } from './list_ending.ts';
import { DamagedList, endList, ListWriter } from './list_file.ts';
import { type ItemForms, packItems } from './packed_items.ts';
import { itemsReader, type ListUnderWay, readListHere, type StoredList } from './stored_items.ts';
import type { readStoredList } from './stored_list_jobs.ts';

const log = createLog('CatalogueDiskCache');

export interface CatalogueDiskCacheOptions<Items extends Record<CatalogueKind, unknown>> {
  files: Files;
  folder: CatalogueFolder;
  /** Still holds the lists of older versions. */
  cacheManager: Pick<CacheManager, 'takeLegacyCatalogueList'>;
  work: Work<{ readStoredList: typeof readStoredList }>;
  forms: ItemForms<Items>;
  /** A read that start-up began before this cache existed. */
  underWay?: ListUnderWay<Items[CatalogueKind]> | null;
  now?: () => number;
}

/** Keeps the catalogue's lists in files. Never throws: a list that cannot be stored is fetched again. */
export class CatalogueDiskCache<Items extends Record<CatalogueKind, unknown>> {
  readonly #files: Files;
  readonly #folder: CatalogueFolder;
  readonly #cacheManager: CatalogueDiskCacheOptions<Items>['cacheManager'];
  readonly #work: CatalogueDiskCacheOptions<Items>['work'];
  readonly #forms: ItemForms<Items>;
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
   * Returns null when no list is young enough. `limit` truncates the list while it is read. An urgent list is
   * read on the page's thread in short steps, because starting a worker would take longer.
   */
  async readCatalogueDiskCache<Kind extends CatalogueKind>(
    key: string,
    kind: Kind,
    maxAgeMs: number,
    { limit = null, isUrgent = false }: { limit?: number | null; isUrgent?: boolean } = {},
  ): Promise<(StoredList<Items[Kind]> & { ageMs: number }) | null> {
    try {
      const path = this.#folder.catalogueFilePath(key);
      const ageMs = await this.#folder.catalogueCacheFileAge(key);
      if (ageMs === null) return await this.#moveFromBox(key, kind, maxAgeMs, limit);
      if (ageMs < maxAgeMs) {
        const list = await (isUrgent ? this.#readHere(path, kind) : this.#read(path, kind, limit));
        if (list) return { ageMs, ...list };
        await this.#folder.deleteList(path);
      }
    } catch (error) {
      // The host is gone or the file was deleted meanwhile: the list is fetched again.
      log(`not read (${kind}):`, toFailure(error).code);
    }
    return null;
  }

  /** Replaces the list of that key; an empty one leaves it as it is. */
  async writeList<Kind extends CatalogueKind>(
    key: string,
    items: readonly Items[Kind][],
    ending: ListEnding | null = {},
  ) {
    const kind = catalogueKindOfKey(key) as Kind | null;
    if (items.length === 0 || kind === null) return;
    const generation = this.#folder.writeGeneration;
    await this.#turns.take(key, async () => {
      const stagedPath = this.#folder.stagingPath(key);
      try {
        await this.#write(stagedPath, packItems(this.#forms[kind], items), generation, ending);
      } catch (error) {
        log('not written:', toFailure(error).code);
        return this.#folder.discardStagedFile(stagedPath);
      }
      await this.#commit(stagedPath, key, generation);
    });
  }

  /**
   * For lists that a worker has written itself, to the folder's `stagingPath`, and left open for what ends them.
   * `generation` is from before it began.
   */
  commitStagedFile(
    stagedPath: FilePath,
    key: string,
    ending: ListEnding,
    generation = this.#folder.writeGeneration,
  ) {
    return this.#turns.take(key, async () => {
      try {
        await endList(this.#files, stagedPath, endingPiece(ending));
      } catch (error) {
        log('not written:', toFailure(error).code);
        return this.#folder.discardStagedFile(stagedPath);
      }
      await this.#commit(stagedPath, key, generation);
    });
  }

  #commit(stagedPath: FilePath, key: string, generation: number) {
    return this.#folder.commit(stagedPath, this.#folder.catalogueFilePath(key), generation);
  }

  /** Works in short steps, and only until the list is deleted. */
  async #write(
    path: FilePath,
    elements: Iterable<object>,
    generation: number,
    ending: ListEnding | null = null,
  ) {
    const slices = new TimeSlices();
    const list = new ListWriter(this.#files, path);
    for (const element of elements) {
      if (generation !== this.#folder.writeGeneration) break;
      await list.add(element);
      await slices.rest();
    }
    if (ending) await list.add(endingPiece(ending));
    await list.finish();
  }

  async #read<Kind extends CatalogueKind>(path: FilePath, kind: Kind, limit: number | null) {
    const toItems = itemsReader(this.#forms[kind]);
    let left = limit ?? Number.POSITIVE_INFINITY;
    let ending: ListEnding | null = null;
    const receive = (elements: readonly unknown[]) => {
      ending = endingIn(elements);
      const items = left > 0 ? toItems(elements).slice(0, left) : [];
      left -= items.length;
      return items;
    };
    try {
      const { items, answer } = await this.#work.list('readStoredList', { path }, undefined, receive);
      return answer ? { items, ending } : null;
    } catch (error) {
      if (error instanceof DamagedList) return null;
      throw error;
    }
  }

  #readHere<Kind extends CatalogueKind>(path: FilePath, kind: Kind) {
    const underWay = this.#underWay;
    this.#underWay = null;
    return underWay?.path === path
      ? (underWay.list as Promise<StoredList<Items[Kind]> | null>)
      : readListHere(this.#files, path, this.#forms[kind]);
  }

  async #moveFromBox<Kind extends CatalogueKind>(
    key: string,
    kind: Kind,
    maxAgeMs: number,
    limit: number | null,
  ) {
    const legacy = await this.#cacheManager.takeLegacyCatalogueList(key);
    if (!legacy?.list.length) return null;
    const ageMs = ageOf(CATALOGUE_TYPES[kind], legacy.savedAt, this.#now());
    const generation = this.#folder.writeGeneration;
    const stagedPath = this.#folder.stagingPath(key);
    await this.#write(stagedPath, legacy.list.filter(isObject), generation);
    await this.#files.touch(stagedPath, legacy.savedAt);
    const list = await this.#read(stagedPath, kind, limit);
    if (!list) {
      await this.#folder.discardStagedFile(stagedPath);
      return null;
    }
    await this.#commit(stagedPath, key, generation);
    return ageMs < maxAgeMs ? { ageMs, ...list } : null;
  }
}
