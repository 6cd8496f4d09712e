import { type ComparableTitle, isStillTitle } from '#text/same_title.ts';

/** A film or a series by its names, as a provider lists it or as it was saved. */
export interface NamedTitle extends ComparableTitle {
  readonly tmdbId?: number | null | undefined;
}
interface SentTitle extends NamedTitle {
  readonly versions: readonly { readonly id: number }[];
}

/** One page of a category, as its provider sent it. */
export interface SentPage {
  readonly categoryId: string;
  /** From 1 on. */
  readonly page: number;
  /** Null on the last page. */
  readonly nextPage: number | null;
  /** How many rows the category has, as the provider counts them. */
  readonly total: number;
  readonly ids: readonly number[];
  /** What was made of the rows of this kind. */
  readonly items: readonly SentTitle[];
  /** Whether series stand among its films, or the other way round. They are counted, too. */
  readonly hasOthers?: boolean;
  /** How the provider sorts the pages. Those of two orders do not add up to a category. */
  readonly order?: string;
}

/** The newest titles of a provider stand first in its list. */
const NEWEST = 28;
/** A time before all others. */
const IN_EARLIER_RUN = -1;

interface ListedRow {
  readonly id: number;
  readonly category_ids: readonly string[];
}

interface OpenedCategory {
  readonly begunAt: number;
  readonly order: string | undefined;
  readonly total: number;
  readonly ids: Set<number>;
  isWhole: boolean;
  hasOthers: boolean;
}

/**
 * What a provider that lists titles page by page has sent, and when. Rows that are held from earlier give way
 * only to what an answer covers: the titles of other pages may still be there.
 */
export class SentRows {
  #clock = 0;
  #refreshedAt = 0;
  readonly #sent = new Map<number, { readonly at: number; readonly title: NamedTitle }>();
  readonly #categories = new Map<string, OpenedCategory>();
  readonly #dismissed = new Set<number>();

  /** Increases with each refresh. */
  get refreshedAt() {
    return this.#refreshedAt;
  }

  beginRefresh() {
    this.#refreshedAt = ++this.#clock;
    this.#categories.clear();
  }

  addPage({ categoryId, page, nextPage, total, ids, items, hasOthers = false, order }: SentPage) {
    this.#clock++;
    if (page === 1) {
      const nothing = { ids: new Set<number>(), isWhole: false, hasOthers: false };
      this.#categories.set(categoryId, { begunAt: this.#clock, order, total, ...nothing });
    }
    this.addFound(items);
    const category = this.#categories.get(categoryId);
    if (!category || category.order !== order) return;
    for (const id of ids) category.ids.add(id);
    category.hasOthers ||= hasOthers;
    // Busy portals send empty or repeated pages.
    category.isWhole = nextPage === null && category.total > 0 && category.ids.size >= category.total;
  }

  /** Whether all of a category has come since the last refresh. */
  isWhole(categoryId: string) {
    return this.#categories.get(categoryId)?.isWhole ?? false;
  }

  /** How many titles a category has. Null before its first page, and where others are counted with them. */
  totalOf(categoryId: string) {
    const category = this.#categories.get(categoryId);
    return category && !category.hasOthers ? category.total : null;
  }

  addFound(titles: readonly SentTitle[]) {
    for (const title of titles)
      for (const { id } of title.versions) {
        this.#sent.set(id, { at: this.#clock, title });
        this.#dismissed.delete(id);
      }
  }

  /**
   * Whether the number is that title's. Null if it has not come since the last refresh: what it meant before proves
   * nothing, because providers give numbers away.
   */
  isNumberOf(id: number, title: NamedTitle) {
    const sent = this.#sent.get(id);
    const isKnown = sent && sent.at >= this.#refreshedAt && !this.#dismissed.has(id);
    return isKnown ? isStillTitle(title, sent.title) : null;
  }

  /**
   * Takes the titles out that were sent longest ago, if there are more than `most`. Those of earlier runs go first,
   * and the newest ones stay. `missed` are those out of pages that count as read.
   */
  latest<Title extends Pick<SentTitle, 'versions'>>(titles: readonly Title[], most: number) {
    if (titles.length <= most) return { kept: [...titles], missed: [] };
    const timeOf = ({ versions }: Title) => Math.max(...versions.map(({ id }) => this.#sentAt(id)));
    const dropped = titles
      .slice(NEWEST)
      .map((title) => ({ title, time: timeOf(title) }))
      .sort((one, other) => (one.time === other.time ? 0 : one.time - other.time))
      .slice(0, titles.length - most);
    const left = new Set(dropped.map(({ title }) => title));
    return {
      kept: titles.filter((title) => !left.has(title)),
      missed: dropped.filter(({ time }) => time >= this.#refreshedAt).map(({ title }) => title),
    };
  }

  /** For a title whose number or stream has turned out to be gone. Another one may have come with the number. */
  dismiss(id: number, title: NamedTitle) {
    if (this.isNumberOf(id, title) !== false) this.#dismissed.add(id);
  }

  /** Whether a row of the same name has taken the place of a held one, because the provider has replaced the file. */
  isReplaced(held: ListedRow, fresh: ListedRow) {
    if (this.#dismissed.has(held.id)) return true;
    const isInSameCategory = fresh.category_ids.some((id) => held.category_ids.includes(id));
    return isInSameCategory && !this.#hasComeSince(this.#refreshedAt, held.id);
  }

  /** Leaves out the categories that have since arrived in full, but without that row. */
  stillIn(id: number, categoryIds: readonly string[]) {
    return categoryIds.filter((categoryId) => {
      const category = this.#categories.get(categoryId);
      return !category?.isWhole || this.#hasComeSince(category.begunAt, id);
    });
  }

  /** Whether the provider lists the row in fewer categories than these. */
  hasLeft(id: number, categoryIds: readonly string[]) {
    return this.#dismissed.has(id) || this.stillIn(id, categoryIds).length < categoryIds.length;
  }

  /** Whether it lists the row in none of them. */
  isGone(id: number, categoryIds: readonly string[]) {
    if (this.#dismissed.has(id)) return true;
    return categoryIds.length > 0 && this.stillIn(id, categoryIds).length === 0;
  }

  #hasComeSince(time: number, id: number) {
    return this.#sentAt(id) >= time;
  }

  #sentAt(id: number) {
    return this.#sent.get(id)?.at ?? IN_EARLIER_RUN;
  }
}
