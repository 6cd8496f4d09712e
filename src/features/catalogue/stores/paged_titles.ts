import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { areOneTitle } from '#text/same_title.ts';
import { readTitleName } from '#text/title_names.ts';
import type { CategoryPager, PageRequest } from '../services/category_pager.ts';
import type { LoadTicket } from './load_ticket.ts';
import type { CatalogueTitle } from './title_index.ts';

export interface PagedTitlesParts<Item> {
  pager: CategoryPager<Item>;
  list: {
    takeTicket(): LoadTicket;
    isStale(ticket: LoadTicket): boolean;
  };
  /** Called when a load or a search begins or ends. */
  onChange: () => void;
  /** Lets the provider search these categories, or all of its titles. */
  findTitles: (name: string, categoryIds?: string) => Promise<readonly Item[] | null | undefined> | undefined;
  isListed: (item: Item) => boolean;
  add: (items: readonly Item[]) => void;
}

interface Search {
  readonly name: string;
  readonly categoryIds: string | undefined;
}

/**
 * Brings the titles of a provider that delivers its list category by category, in
 * pages, and finds others by name.
 */
export class PagedTitles<Item extends CatalogueTitle> {
  #isSearching = false;
  /** What to search for when the running search ends. */
  #nextSearch: Search | null = null;
  /** The numbers of titles that were found again, by their old ones. */
  readonly #movedTo = new Map<number, number>();

  constructor(private readonly parts: PagedTitlesParts<Item>) {}

  /** While `search` runs. */
  get isSearching() {
    return this.#isSearching;
  }

  /** Returns the number of titles received, or null when there was no request or response. */
  async loadCategory(categoryId: string, request?: PageRequest) {
    const { pager, list, add, onChange } = this.parts;
    const ticket = list.takeTicket();
    let received = 0;
    const load = pager.loadCategoryPages(
      categoryId,
      (items) => {
        if (list.isStale(ticket)) return;
        received += items.length;
        add(items);
      },
      request,
    );
    if (pager.isCategoryLoading(categoryId, request?.order)) onChange();
    try {
      return (await load) && !list.isStale(ticket) ? received : null;
    } finally {
      if (!list.isStale(ticket)) onChange();
    }
  }

  /**
   * Adds the titles that the provider finds. Names that follow each other faster than it answers are skipped
   * but for the last, so that typing does not flood a portal.
   */
  async search(name: string, categoryIds?: string) {
    this.#nextSearch = { name, categoryIds };
    if (this.#isSearching) return;
    this.#showSearching(true);
    for (let wanted = this.#takeSearch(); wanted !== null; wanted = this.#takeSearch())
      await this.findNamed(wanted.name, wanted.categoryIds);
    this.#showSearching(false);
  }

  /** The same for a single name, which is never skipped. Returns false without an answer. */
  async findNamed(name: string, categoryIds?: string) {
    const { list, findTitles, isListed, add } = this.parts;
    const ticket = list.takeTicket();
    const found = await findTitles(name, categoryIds)?.catch(ignoreExpectedFailure);
    if (!found || list.isStale(ticket)) return false;
    // A longer text mostly finds what a shorter one did, and every new list is indexed and stored again.
    const added = found.filter((item) => !isListed(item));
    if (added.length > 0) add(added);
    return true;
  }

  /** Returns the number under which the provider lists a title now that was held as `id`, if that is another one. */
  async findReplacement(id: number, title: Item) {
    const { pager, list, findTitles, add } = this.parts;
    const known = this.#movedTo.get(id);
    if (known !== undefined) return known;
    const ticket = list.takeTicket();
    const at = title.versions.findIndex((version) => version.id === id);
    const old = readTitleName(title.rawNames[at] ?? title.rawName ?? title.name);
    const found = (await findTitles(old.title)?.catch(ignoreExpectedFailure)) ?? [];
    if (list.isStale(ticket)) return null;
    const same = found.filter((item) => areOneTitle(item, title));
    const versions = same.flatMap((item) =>
      item.versions.map((version, place) => ({ id: version.id, name: item.rawNames[place] ?? item.name })),
    );
    if (versions.some((version) => version.id === id)) return null;
    const languages = old.languages.join();
    const next = (
      versions.find(({ name }) => readTitleName(name).languages.join() === languages) ?? versions[0]
    )?.id;
    if (next === undefined) return null;
    this.#movedTo.set(id, next);
    pager.sent.dismiss(id);
    add(found);
    return next;
  }

  reset() {
    this.#movedTo.clear();
    this.parts.pager.reset();
  }

  #showSearching(isSearching: boolean) {
    this.#isSearching = isSearching;
    this.parts.onChange();
  }

  #takeSearch() {
    const search = this.#nextSearch;
    this.#nextSearch = null;
    return search;
  }
}
