/*
 * Loads the catalogue of a portal in parts: channels come as one list, while films and series
 * begin with the newest titles and the first pages of a few categories. The first load fetches its
 * pages itself and reports them to the pager with `addPage`, so that a later `loadCategoryPages`
 * knows where to go on. After the slow requests `isWanted` is asked again, and an answer that came
 * too late is dropped. Null stands for no answer, whereas a list that the portal refuses becomes a
 * Failure.
 */
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import type { TitleKind } from '#core/titles.ts';
import { Failure } from '#platform/contract.ts';
import { withNewTitles } from '#provider/catalogue/listed_in_pages.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { CatalogueItems, Film, Series } from '#provider/catalogue/records.ts';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { HIDDEN_KINDS } from '../../hidden/hidden_categories.ts';
import type { HiddenCategoriesStore } from '../../hidden/hidden_categories_store.ts';
import type { CatalogueSource, ItemsRequest } from '../catalogue_source.ts';
import { type CategoryPage, CategoryPager } from '../category_pager.ts';

const FIRST_CATEGORIES = 6;
const FIRST_CATEGORIES_OF_SMALL_TV = 3;
/**
 * Six categories take three rounds of two requests. Three take two rounds, the second with a
 * single request.
 */
const CATEGORIES_AT_ONCE = 2;
/**
 * Used for the first load in place of `mostOnPage`, which applies to pages that the pager fetches.
 */
const FIRST_TITLES = 28;
/** A category begins with a single page of the portal, which is shown at once. */
const mostOnPage = (page: number) => (page === 1 ? 1 : 120);

export interface PortalSourceOptions {
  client: PortalClient;
  isLowTierTv: boolean;
  hiddenCategories: Pick<HiddenCategoriesStore, 'hidden'>;
}

/**
 * A portal lists all channels at once, but films and series page by page. Only its newest titles and the first
 * pages of some categories are loaded here.
 */
export class PortalSource implements CatalogueSource {
  readonly client: PortalClient;
  readonly #options: PortalSourceOptions;
  readonly pagers: { movie: CategoryPager<Film>; series: CategoryPager<Series> };

  constructor(options: PortalSourceOptions) {
    this.client = options.client;
    this.#options = options;
    // The pager passes the page number, so page 1 is requested with a most of 1, and page 2 and
    // later with 120.
    this.pagers = {
      movie: new CategoryPager((id, page, order) => this.#filmPage(id, mostOnPage(page), page, order)),
      series: new CategoryPager((id, page, order) => this.#seriesPage(id, mostOnPage(page), page, order)),
    };
  }

  async fetchItems<Kind extends CatalogueKind>(kind: Kind, request: ItemsRequest<CatalogueItems[Kind]>) {
    const items =
      kind === 'channel'
        ? await this.client.portalAllChannelsOnce()
        : await this.#firstTitles(kind, request as ItemsRequest<CatalogueItems[TitleKind]>);
    // Null after a passing failure stays null. It becomes a Failure only if the client says that
    // the portal refuses this kind.
    if (!items && this.client.refusesList(kind)) throw new Failure('list-refused');
    return (
      items && {
        items: items as readonly unknown[] as CatalogueItems[Kind][],
        stagedFile: null,
        isPart: kind !== 'channel',
      }
    );
  }

  async fetchCategories(kind: CatalogueKind) {
    const rows =
      kind === 'channel' ? await this.client.portalGenres() : await this.client.portalCategories(kind);
    if (!rows && this.client.refusesList(kind)) throw new Failure('list-refused');
    return rows && mergedCategories(rows);
  }

  async findTitles<Kind extends TitleKind>(
    kind: Kind,
    name: string,
    categoryIds?: string,
    year?: number | null,
  ) {
    // A merged id such as "3,9" is searched as 3 and as 9. Without an id there is one search that
    // names no category.
    const ids = categoryIds ? splitCategoryIds(categoryIds) : [undefined];
    const found = await Promise.all(ids.map((id) => this.client.findPortalTitles(kind, name, id, year)));
    const titles = found.flatMap((each) => each ?? []);
    // What was not answered may have it.
    return titles.length === 0 && found.includes(null) ? null : titles;
  }

  /** The newest titles come first. */
  async #firstTitles(kind: TitleKind, { isWanted }: ItemsRequest<CatalogueItems[TitleKind]>) {
    const { isLowTierTv, hiddenCategories } = this.#options;
    const pager = this.pagers[kind] as CategoryPager<CatalogueItems[TitleKind]>;
    const categories = await this.client.knownPortalCategories(kind);
    if (!categories) return null;
    // The filter comes before the cut: of 3, 5, 7 and 9, where 5 is for adults, a small TV still
    // gets three, namely 3, 7 and 9.
    const ids = categories
      .filter(({ category_id, is_adult }) => category_id !== '' && !is_adult)
      .slice(0, isLowTierTv ? FIRST_CATEGORIES_OF_SMALL_TV : FIRST_CATEGORIES)
      .map(({ category_id }) => category_id);
    const latest = await this.client.newestTitles(kind, hiddenCategories.hidden(HIDDEN_KINDS[kind]));
    // Must come before `beginRefresh`, which would otherwise forget the pages of the playlist that
    // is in use by now.
    if (!isWanted()) return null;
    // An empty list is an answer too. Null is returned only if neither the newest titles nor any
    // category page came.
    let hasAnswered = latest !== null;
    // Must come before `addPage`, since it forgets the next pages and would undo what is noted
    // there.
    pager.beginRefresh();
    const newest: CatalogueItems[TitleKind][] = [...(latest?.items ?? [])];
    pager.sent.addFound(newest);
    for (let from = 0; from < ids.length; from += CATEGORIES_AT_ONCE) {
      const some = ids.slice(from, from + CATEGORIES_AT_ONCE);
      const pages = await Promise.all(
        some.map((id) =>
          kind === 'movie' ? this.#filmPage(id, FIRST_TITLES, 1) : this.#seriesPage(id, FIRST_TITLES, 1),
        ),
      );
      if (!isWanted()) return null;
      for (const [at, page] of pages.entries()) {
        // The category of a failed page stays unknown to the pager, which fetches it from page 1
        // when it is opened.
        if (!page) continue;
        hasAnswered = true;
        pager.addPage(some[at]!, 1, page);
        newest.push(...page.items);
      }
    }
    // Refused titles are no empty list.
    if (!hasAnswered) return null;
    // A title that came several times is listed once: film 100, brought by 3, 7 and 9, becomes one
    // item with these three categories.
    return withNewTitles(kind, [], newest, pager.sent);
  }

  async #filmPage(
    id: string,
    most: number,
    page: number,
    order?: PortalOrder,
  ): Promise<CategoryPage<Film> | null> {
    // One category can hold both kinds. The films become the items, and `hasOthers` notes that
    // series came with them.
    const answer = await this.client.loadPortalVodPage(id, most, page, order);
    return answer && { ...answer, items: answer.films, hasOthers: answer.series.length > 0 };
  }

  async #seriesPage(
    id: string,
    most: number,
    page: number,
    order?: PortalOrder,
  ): Promise<CategoryPage<Series> | null> {
    const answer = await this.client.loadPortalSeriesPage(id, most, page, order);
    // Here `films` may be absent, which counts as none.
    return answer && { ...answer, items: answer.series, hasOthers: Boolean(answer.films?.length) };
  }
}
