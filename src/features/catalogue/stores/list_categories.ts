import { objectsOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { type CacheType, cacheKey, KEPT_MS } from '#core/storage/cache_type.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { Failure } from '#platform/contract.ts';
import { categoryFromJson } from '#provider/catalogue/backend_lists.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { replaces } from '#text/provider_answer.ts';
import type { CatalogueSource } from '../services/catalogue_source.ts';
import { FRESH_MS, type LoadTicket, type LoadTickets, type SwrMode } from './load_ticket.ts';
import { withUnchangedOf } from './unchanged.ts';

const CACHE_TYPES = {
  movie: 'playerVodCategories',
  series: 'playerSeriesCategories',
  channel: 'playerLiveCategories',
} satisfies Record<CatalogueKind, CacheType>;

interface ListCategoriesParts {
  readonly kind: CatalogueKind;
  readonly tickets: LoadTickets;
  readonly sources: Pick<CatalogueSource, 'fetchCategories'>;
  readonly cacheManager: Pick<CacheManager, 'getCached' | 'readCachedWithAge' | 'setCached'>;
  /** Called when others are shown, unless they come with a list. */
  readonly onShown: () => void;
  /** Called when a load begins or ends. */
  readonly onLoading: () => void;
}

/**
 * The categories of one list, which come with it. Until there is a list, or when it has come without, menus show
 * those that are loaded here: the stored copy first, then the source's. Loads never reject: they set `failure`.
 */
export class ListCategories {
  #shown: readonly Category[] = [];
  #cameWithList = false;
  #failure: Failure | null = null;
  #runningLoads = 0;
  #seeding: Promise<unknown> | null = null;

  constructor(private readonly parts: ListCategoriesParts) {}

  get shown() {
    return this.#shown;
  }
  /** While such a list is shown, others come only with its successor. */
  get cameWithList() {
    return this.#cameWithList;
  }
  get failure() {
    return this.#failure;
  }
  get isLoading() {
    return this.#runningLoads > 0;
  }

  /** Takes those of the list that is shown next. Returns whether they are others than before. */
  takeFromList(categories: readonly Category[]) {
    this.#cameWithList = categories.length > 0;
    if (!this.#cameWithList) return false;
    this.#failure = null;
    const former = this.#shown;
    this.#shown = withUnchangedOf(former, structuredClone(categories));
    if (this.#shown !== former)
      void this.#store(this.parts.tickets.takeTicket(), categories).catch(ignoreExpectedFailure);
    return this.#shown !== former;
  }

  async load(mode: SwrMode) {
    const { tickets, onLoading } = this.parts;
    if (this.#cameWithList) return;
    if (mode !== 'forceFresh') {
      if (this.isLoading) return;
      if (this.#seeding !== null) {
        await this.#seeding;
        if (this.#shown.length > 0) return;
      }
    }
    this.#runningLoads++;
    this.#failure = null;
    onLoading();
    const ticket = tickets.takeTicket();
    try {
      const stored = mode === 'forceFresh' ? null : await this.#readStored(ticket, mode);
      if (tickets.isStale(ticket)) return;
      if (!stored) await this.#fetch(ticket);
      else {
        this.#show(stored.categories);
        if (mode === 'swr' && !stored.isFresh) void this.#fetch(ticket).catch(ignoreExpectedFailure);
      }
    } catch (error) {
      if (!tickets.isStale(ticket) && !this.#cameWithList) this.#failure = toFailure(error);
    } finally {
      if (ticket.generation === tickets.loadGeneration) this.#runningLoads--;
      onLoading();
    }
  }

  /** Fetches them once more after a failure, which stays visible until that works. */
  async retry(ticket: LoadTicket) {
    const failure = await this.#fetch(ticket).then(() => null, toFailure);
    if (!this.parts.tickets.isStale(ticket)) this.#failure = failure;
  }

  /** Shows those that arrived with a playlist switch. Loads wait until they are stored. */
  async seed(categories: readonly Category[]) {
    if (this.#cameWithList) return;
    this.#failure = null;
    this.#show(categories);
    const seeding = this.#store(this.parts.tickets.takeTicket(), categories).catch(ignoreExpectedFailure);
    this.#seeding = seeding;
    await seeding;
    if (this.#seeding === seeding) this.#seeding = null;
  }

  /** Clears everything without a notice. */
  reset() {
    this.#shown = [];
    this.#cameWithList = false;
    this.#failure = null;
    this.#runningLoads = 0;
    this.#seeding = null;
  }

  #show(categories: readonly Category[]) {
    if (this.#cameWithList) return;
    this.#shown = categories;
    this.parts.onShown();
  }

  async #fetch(ticket: LoadTicket) {
    const { kind, sources, tickets } = this.parts;
    const categories = (await sources.fetchCategories(kind)) ?? [];
    if (tickets.isStale(ticket)) return;
    if (!replaces(this.#shown.length, categories.length)) throw new Failure('unavailable', 'empty list');
    this.#show(categories);
    await this.#store(ticket, categories);
  }

  async #readStored({ playlistId }: LoadTicket, mode: SwrMode) {
    if (playlistId === null) return null;
    const { kind, cacheManager } = this.parts;
    const key = cacheKey(CACHE_TYPES[kind], playlistId);
    let stored: unknown;
    let isFresh = false;
    if (mode === 'cacheFirstOrFetch') stored = await cacheManager.getCached(key);
    else {
      const entry = await cacheManager.readCachedWithAge(key);
      stored = entry && entry.ageMs < KEPT_MS ? entry.data : null;
      isFresh = entry !== null && !entry.isOutdated && entry.ageMs < FRESH_MS;
    }
    const categories = categoriesFromRows(stored);
    return categories.length > 0 ? { categories, isFresh } : null;
  }

  async #store({ playlistId }: LoadTicket, categories: readonly Category[]) {
    if (playlistId === null || categories.length === 0) return;
    const { kind, cacheManager } = this.parts;
    await cacheManager.setCached(
      cacheKey(CACHE_TYPES[kind], playlistId),
      rowsOfCategories(categories),
      CACHE_TYPES[kind],
    );
  }
}

/** The stored form. */
const rowsOfCategories = (categories: readonly Category[]) =>
  categories.map(({ id, name, dividedName, isUnnamed }) => ({
    category_id: id,
    category_name: name,
    divided_name: dividedName,
    is_unnamed: isUnnamed,
  }));
/** What is stored of a list besides its items. The checksum is that of the answer of which it was made. */
export const endingOf = (categories: readonly Category[], checksum: string | null) => ({
  categories: rowsOfCategories(categories),
  checksum,
});
export const categoriesFromRows = (rows: unknown) => objectsOf(rows).map(categoryFromJson);
