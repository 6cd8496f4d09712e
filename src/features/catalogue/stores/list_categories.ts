import { objectsOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { type CacheType, cacheKey, KEPT_MS } from '#core/storage/cache_type.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { Failure } from '#platform/contract.ts';
import { categoryFromJson } from '#provider/catalogue/backend_lists.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { replaces } from '#text/provider_answer.ts';
import type { ReadCategories } from '../hidden/hidden_categories_store.ts';
import type { CatalogueSource } from '../services/catalogue_source.ts';
import { FRESH_MS, type LoadTicket, type LoadTickets, type SwrMode } from './load_ticket.ts';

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
  /** Called before other categories are shown. */
  readonly onRead: (list: ReadCategories) => void;
  /** Called when other categories are shown. */
  readonly onShown: () => void;
  /** Called when a load begins or ends. */
  readonly onLoading: () => void;
}

/**
 * The categories of one list. The stored copy is shown first, then the source's. Loads never reject: they set
 * `failure`.
 */
export class ListCategories {
  #shown: readonly Category[] = [];
  #failure: Failure | null = null;
  #runningLoads = 0;
  #seeding: Promise<unknown> | null = null;
  #fetching: Promise<unknown> | null = null;

  constructor(private readonly parts: ListCategoriesParts) {}

  get shown() {
    return this.#shown;
  }
  get failure() {
    return this.#failure;
  }
  get isLoading() {
    return this.#runningLoads > 0;
  }

  /** Resolves when no request is running any more. */
  async fetched() {
    await this.#fetching?.catch(ignoreExpectedFailure);
  }

  async load(mode: SwrMode) {
    const { tickets, onLoading } = this.parts;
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
        if (mode === 'swr' && !stored.isFresh) void this.refreshInBackground();
      }
    } catch (error) {
      if (!tickets.isStale(ticket)) this.#failure = toFailure(error);
    } finally {
      if (ticket.generation === tickets.loadGeneration) this.#runningLoads--;
      onLoading();
    }
  }

  async refreshInBackground() {
    // If the refresh fails, the current data stays on screen.
    await this.#fetch(this.parts.tickets.takeTicket()).catch(ignoreExpectedFailure);
  }

  /** Fetches them once more after a failure, which stays visible until that works. */
  async retry(ticket: LoadTicket) {
    const failure = await this.#fetch(ticket).then(() => null, toFailure);
    if (!this.parts.tickets.isStale(ticket)) this.#failure = failure;
  }

  /** Shows those that arrived with a playlist switch. Loads wait until they are stored. */
  async seed(categories: readonly Category[]) {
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
    this.#failure = null;
    this.#runningLoads = 0;
    this.#seeding = null;
    this.#fetching = null;
  }

  #show(categories: readonly Category[], requestedAt = Number.NEGATIVE_INFINITY) {
    const former = this.#shown;
    this.#shown = categories;
    this.parts.onRead({
      categories,
      former,
      requestedAt,
      readAgain: () => void this.fetched().then(() => this.refreshInBackground()),
    });
    this.parts.onShown();
  }

  async #fetch(ticket: LoadTicket) {
    const fetching = this.#fetchOnce(ticket);
    this.#fetching = fetching;
    try {
      await fetching;
    } finally {
      if (this.#fetching === fetching) this.#fetching = null;
    }
  }

  async #fetchOnce(ticket: LoadTicket) {
    const { kind, sources, tickets } = this.parts;
    const requestedAt = performance.now();
    const categories = (await sources.fetchCategories(kind)) ?? [];
    if (tickets.isStale(ticket)) return;
    if (!replaces(this.#shown.length, categories.length)) throw new Failure('unavailable', 'empty list');
    this.#show(categories, requestedAt);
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
    const categories = objectsOf(stored).map(categoryFromJson);
    return categories.length > 0 ? { categories, isFresh } : null;
  }

  async #store({ playlistId }: LoadTicket, categories: readonly Category[]) {
    if (playlistId === null || categories.length === 0) return;
    const { kind, cacheManager } = this.parts;
    const rows = categories.map(({ id, name, dividedName }) => ({
      category_id: id,
      category_name: name,
      divided_name: dividedName,
    }));
    await cacheManager.setCached(cacheKey(CACHE_TYPES[kind], playlistId), rows, CACHE_TYPES[kind]);
  }
}
