import { MINUTE_MS } from '#core/days.ts';
import { type SentPage, SentRows } from '#provider/catalogue/sent_rows.ts';
import { splitCategoryIds } from '#text/category_merging.ts';

/** One page of a category. */
export interface CategoryPage<Item> extends Omit<SentPage, 'categoryId' | 'page'> {
  readonly items: readonly Item[];
}
export type FetchPage<Item> = (categoryId: string, page: number) => Promise<CategoryPage<Item> | null>;

export interface PageRequest {
  /** Continue after the last fetched page. Without it, only categories that were never opened are loaded. */
  loadMore?: boolean;
  /** The viewer retries explicitly, which skips the delay after a failure. */
  isRetry?: boolean;
}

const MOST_TITLES = 6000;
const FEWEST_TITLES = 400;
/** How many titles of a paged source are held at once, on a device that can hold `itemLimit`. */
export const pagedTitleLimit = (itemLimit: number | null) =>
  itemLimit === null ? MOST_TITLES : Math.max(itemLimit, FEWEST_TITLES);

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = MINUTE_MS;

/**
 * Tracks the next page of each category of a paged source. A category id may be a merged one, such as "3,9".
 */
export class CategoryPager<Item> {
  /** Absent: never fetched. Null: there is no further page. */
  #nextPages = new Map<string, number | null>();
  #inFlight = new Set<string>();
  /** After a failure, scrolling makes no further request until this delay is over. */
  #pauses = new Map<string, { ms: number; until: number }>();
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

  isCategoryLoading(categoryId: string) {
    return splitCategoryIds(categoryId).some((id) => this.#inFlight.has(id));
  }

  hasMorePages(categoryId: string) {
    return splitCategoryIds(categoryId).some((id) => this.#nextPages.get(id) !== null);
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
    { loadMore = false, isRetry = false }: PageRequest = {},
  ) {
    const wanted = splitCategoryIds(categoryId).filter((id) => {
      const isNew = !this.#nextPages.has(id);
      const isResting = !isRetry && (this.#pauses.get(id)?.until ?? 0) > this.now();
      return (
        !this.#inFlight.has(id) && !isResting && (isNew || (loadMore && this.#nextPages.get(id) !== null))
      );
    });
    const answers = await Promise.allSettled(wanted.map((id) => this.#load(id, onPage)));
    const failed = answers.find((answer) => answer.status === 'rejected');
    if (failed) throw failed.reason;
    return answers.some((answer) => answer.status === 'fulfilled' && answer.value);
  }

  /** All categories are read again from their first pages on when they are opened. */
  beginRefresh() {
    this.#sent.beginRefresh();
    this.forgetCategoryPages([...this.#nextPages.keys()]);
  }

  /** Called for each page that arrives, also for those that were fetched elsewhere. */
  addPage(categoryId: string, page: number, { items: _, ...sent }: CategoryPage<Item>) {
    this.#nextPages.set(categoryId, sent.nextPage);
    this.#sent.addPage({ ...sent, categoryId, page });
  }

  markCategoryExhausted(categoryId: string) {
    for (const id of splitCategoryIds(categoryId)) if (!this.#inFlight.has(id)) this.#nextPages.set(id, null);
  }

  forgetCategoryPages(ids: Iterable<string>) {
    for (const id of ids) if (!this.#inFlight.has(id)) this.#nextPages.delete(id);
  }

  /** Called for another playlist. Responses to earlier requests are ignored. */
  reset() {
    this.#generation++;
    this.#nextPages = new Map();
    this.#inFlight = new Set();
    this.#pauses = new Map();
    this.#sent = new SentRows();
  }

  async #load(id: string, onPage: (items: readonly Item[]) => void) {
    const generation = this.#generation;
    this.#inFlight.add(id);
    try {
      const number = this.#nextPages.get(id) ?? 1;
      const page = await this.fetchPage(id, number);
      if (generation !== this.#generation) return false;
      // The portal client returns null when the portal is unreachable or refuses the request.
      if (!page) {
        this.#pause(id);
        return false;
      }
      this.addPage(id, number, page);
      this.#pauses.delete(id);
      if (page.items.length > 0) onPage(page.items);
      return true;
    } catch (error) {
      if (generation === this.#generation) this.#pause(id);
      throw error;
    } finally {
      if (generation === this.#generation) this.#inFlight.delete(id);
    }
  }

  #pause(id: string) {
    const ms = Math.min((this.#pauses.get(id)?.ms ?? FIRST_PAUSE_MS / 2) * 2, LONGEST_PAUSE_MS);
    this.#pauses.set(id, { ms, until: this.now() + ms });
  }
}
