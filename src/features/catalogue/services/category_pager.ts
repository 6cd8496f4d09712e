import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { type SentPage, SentRows } from '#provider/catalogue/sent_rows.ts';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';
import { splitCategoryIds } from '#text/category_merging.ts';

/** One page of a category. */
export interface CategoryPage<Item> extends Omit<SentPage, 'categoryId' | 'page' | 'items'> {
  readonly items: readonly Item[];
}
export type FetchPage<Item> = (
  categoryId: string,
  page: number,
  order: PortalOrder,
) => Promise<CategoryPage<Item> | null>;

export interface PageRequest {
  /** Continue after the last fetched page. Without it, only categories that were never opened are loaded. */
  loadMore?: boolean;
  /** The viewer retries explicitly, which skips the delay after a failure. */
  isRetry?: boolean;
  /** How the provider sorts the category, whose pages are counted for each order. */
  order?: PortalOrder | undefined;
}

const ORDERS = ['added', 'name', 'rating'] as const satisfies readonly PortalOrder[];
/** Identifies the pages of one category in one order. */
const pagesKey = (categoryId: string, order: PortalOrder) => `${order} ${categoryId}`;

const MOST_TITLES = 6000;
const FEWEST_TITLES = 400;
/** How many titles of a paged source are held at once, on a device that can hold `itemLimit`. */
export const pagedTitleLimit = (itemLimit: number | null) =>
  itemLimit === null ? MOST_TITLES : Math.max(itemLimit, FEWEST_TITLES);

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = MINUTE_MS;

/**
 * Tracks the next page of each category of a paged source, in each order. A category id may be a merged one, such as
 * "3,9".
 */
export class CategoryPager<Item extends SentPage['items'][number]> {
  /** By `pagesKey`, like the others. Absent: never fetched. Null: there is no further page. */
  #nextPages = new Map<string, number | null>();
  #inFlight = new Set<string>();
  /** After a failure, scrolling makes no further request until this delay is over. */
  #pauses = new Map<string, { ms: number; since: number }>();
  /** The titles of all pages that have come. */
  #brought = new Map<string, { pages: number; readonly ids: Set<number> }>();
  #generation = 0;
  #sent = new SentRows();

  constructor(
    private readonly fetchPage: FetchPage<Item>,
    private readonly now: () => number = Date.now,
  ) {}

  /** Which titles have come, in pages or otherwise. */
  get sent() {
    return this.#sent;
  }

  isCategoryLoading(categoryId: string, order: PortalOrder = 'added') {
    return splitCategoryIds(categoryId).some((id) => this.#inFlight.has(pagesKey(id, order)));
  }

  hasMorePages(categoryId: string) {
    return splitCategoryIds(categoryId).some((id) => !this.#isRead(id));
  }

  /** Whether the pages of some order have come to their end, with which all titles of the category are known. */
  #isRead(id: string) {
    return ORDERS.some((order) => this.#nextPages.get(pagesKey(id, order)) === null);
  }

  /** How many pages have come in this order. */
  pageCount(categoryId: string, order: PortalOrder) {
    return splitCategoryIds(categoryId).reduce(
      (sum, id) => sum + (this.#brought.get(pagesKey(id, order))?.pages ?? 0),
      0,
    );
  }

  /** Whether a page in this order has brought the row. */
  hasBrought(id: number, categoryId: string, order: PortalOrder) {
    return splitCategoryIds(categoryId).some((each) => this.#brought.get(pagesKey(each, order))?.ids.has(id));
  }

  /** Whether all titles of the category are here. */
  isWhole(categoryId: string) {
    return (
      !this.hasMorePages(categoryId) && splitCategoryIds(categoryId).every((id) => this.#sent.isWhole(id))
    );
  }

  /** Returns whether any page arrived. Rejects when a page fails, after the others have been delivered. */
  async loadCategoryPages(
    categoryId: string,
    onPage: (items: readonly Item[]) => void,
    { loadMore = false, isRetry = false, order = 'added' }: PageRequest = {},
  ) {
    const wanted = splitCategoryIds(categoryId).filter((id) => {
      const key = pagesKey(id, order);
      const isNew = !this.#nextPages.has(key);
      const pause = this.#pauses.get(key);
      const isResting = !isRetry && pause !== undefined && isYoungerThan(pause.ms, pause.since, this.now());
      return !this.#inFlight.has(key) && !isResting && !this.#isRead(id) && (isNew || loadMore);
    });
    const answers = await Promise.allSettled(wanted.map((id) => this.#load(id, order, onPage)));
    const failed = answers.find((answer) => answer.status === 'rejected');
    if (failed) throw failed.reason;
    return answers.some((answer) => answer.status === 'fulfilled' && answer.value);
  }

  /** All categories are read again from their first pages on when they are opened. */
  beginRefresh() {
    this.#sent.beginRefresh();
    for (const key of [...this.#nextPages.keys()]) this.#forget(key);
  }

  /** Called for each page that arrives, also for those that were fetched elsewhere. */
  addPage(categoryId: string, page: number, sent: CategoryPage<Item>, order: PortalOrder = 'added') {
    const key = pagesKey(categoryId, order);
    this.#nextPages.set(key, sent.nextPage);
    const { pages, ids } = this.#brought.get(key) ?? { pages: 0, ids: new Set<number>() };
    for (const id of sent.ids) ids.add(id);
    this.#brought.set(key, { pages: pages + 1, ids });
    this.#sent.addPage({ ...sent, categoryId, page, order });
  }

  markCategoryExhausted(categoryId: string, order: PortalOrder = 'added') {
    for (const id of splitCategoryIds(categoryId)) {
      const key = pagesKey(id, order);
      if (!this.#inFlight.has(key)) this.#nextPages.set(key, null);
    }
  }

  forgetCategoryPages(ids: Iterable<string>) {
    for (const id of ids) for (const order of ORDERS) this.#forget(pagesKey(id, order));
  }

  /** Called for another playlist. Responses to earlier requests are ignored. */
  reset() {
    this.#generation++;
    this.#nextPages = new Map();
    this.#inFlight = new Set();
    this.#pauses = new Map();
    this.#brought = new Map();
    this.#sent = new SentRows();
  }

  #forget(key: string) {
    if (!this.#inFlight.has(key)) this.#nextPages.delete(key);
  }

  async #load(id: string, order: PortalOrder, onPage: (items: readonly Item[]) => void) {
    const generation = this.#generation;
    const key = pagesKey(id, order);
    this.#inFlight.add(key);
    try {
      const number = this.#nextPages.get(key) ?? 1;
      const page = await this.fetchPage(id, number, order);
      if (generation !== this.#generation) return false;
      // The portal client returns null when the portal is unreachable or refuses the request.
      if (!page) {
        this.#pause(key);
        return false;
      }
      this.addPage(id, number, page, order);
      this.#pauses.delete(key);
      if (page.items.length > 0) onPage(page.items);
      return true;
    } catch (error) {
      if (generation === this.#generation) this.#pause(key);
      throw error;
    } finally {
      if (generation === this.#generation) this.#inFlight.delete(key);
    }
  }

  #pause(key: string) {
    const ms = Math.min((this.#pauses.get(key)?.ms ?? FIRST_PAUSE_MS / 2) * 2, LONGEST_PAUSE_MS);
    this.#pauses.set(key, { ms, since: this.now() });
  }
}
