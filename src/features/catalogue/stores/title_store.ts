import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { catalogueIdOf, type KnownTitle, type PlaylistItem } from '#core/titles.ts';
import type { TitleIdentities, TmdbClient } from '#features/metadata';
import type { ActiveProvider } from '#features/playlists';
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import { withNewTitles } from '#provider/catalogue/listed_in_pages.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import type { SeriesDetail } from '#provider/catalogue/series_detail.ts';
import { languageRank, UNKNOWN_LANGUAGE, versionLanguages } from '#text/language_rank.ts';
import { readTitleName, type TitleName } from '#text/title_names.ts';
import { languagesToSearch } from '#text/translated_titles.ts';
import type { DetailOptions } from '../details/tmdb_cast.ts';
import { languagesOfCategories, listedVersionsOf } from '../matching/listed_versions.ts';
import { isOfSeasonAndYear } from '../matching/one_title.ts';
import { TitleCopies } from '../matching/title_copies.ts';
import {
  findTitleMatch,
  isTmdbId,
  itemYear,
  type TitleLookups,
  type TitleMatch,
  type TitleQuery,
} from '../matching/title_match.ts';
import { type CategoryPager, type PageRequest, pagedTitleLimit } from '../services/category_pager.ts';
import { type CatalogueParts, CatalogueStore } from './catalogue_store.ts';
import { categoryIdsOf } from './item_categories.ts';
import { PagedTitles } from './paged_titles.ts';
import { SearchPool } from './search_pool.ts';
import { bestTitlesFirst, type CatalogueTitle, idOfTitle, nameOfTitle, TitleIndex } from './title_index.ts';
import { firstOf, hasArtwork, highestOf, isLatinName, ROW_LENGTH, topRatedOf } from './title_rows.ts';
import { type ListedTitle, TmdbLists } from './tmdb_lists.ts';

const FEWEST_IN_ROW = 3;
const MOST_CATEGORY_ROWS = 8;
/** With fewer TMDB matches, the top-rated row is filled from the provider's own ratings. */
const FEWEST_TOP_RATED = 12;
/** So many names tell the languages of a playlist. */
const SAMPLE_SIZE = 300;
const NO_TITLES: readonly never[] = [];
const SHOW_STORED = { mode: 'swr' } as const;
const TMDB_VIEWS = ['trendingRow', 'topRatedMatched', 'topRatedRow'];

/** The details of one title of each list. */
interface TitleDetails {
  movie: FilmDetail;
  series: SeriesDetail;
}
type TitleList = keyof TitleDetails;

const idOfVersion = (version: CatalogueTitle['versions'][number]) =>
  'streamId' in version ? version.streamId : version.seriesId;

/** A list of films or of series, for callers to whom the kind makes no difference. */
export interface Titles<Title extends CatalogueTitle = CatalogueTitle> {
  /** Accepts the id of any version. */
  byId(id: number): Title | null;
  match(query: TitleQuery, options?: MatchOptions): TitleMatch<Title> | null;
  isVisible(title: Title): boolean;
  copiesOf(title: Title): readonly Title[];
  readonly copies: Pick<TitleCopies<Title>, 'oneOfEach' | 'tmdbIdOf' | 'revision'>;
  readonly canTellMissing: boolean;
  details(id: number, options?: DetailOptions): AsyncGenerator<FilmDetail | SeriesDetail, void>;
  load(id: number): Promise<FilmDetail | SeriesDetail | null>;
}

export interface MatchOptions {
  /** Finds titles in hidden categories too. */
  readonly includesHidden?: boolean;
}

export interface TitleParts<Kind extends TitleList> extends CatalogueParts {
  pager: CategoryPager<CatalogueItems[Kind]>;
  activeProvider: Pick<ActiveProvider, 'client'>;
  tmdb: Pick<TmdbClient, 'fetchTrending' | 'fetchTopRated' | 'fetchCastSafe' | 'findCastByName'>;
  identities: Pick<TitleIdentities, 'of' | 'revision'>;
}

/** What films and series share: lookups by title and TMDB id, paging, and the rows of the browsing screens. */
export abstract class TitleStore<Kind extends TitleList>
  extends CatalogueStore<Kind>
  implements Titles<CatalogueItems[Kind]>
{
  readonly #parts: TitleParts<Kind>;
  #index: TitleIndex<CatalogueItems[Kind]> | null = null;
  #indexing: { done: Promise<void> } | null = null;
  #ranks: { uiLanguage: string; ofTitle: WeakMap<CatalogueTitle, number> } | null = null;
  #lookupRevision = 0;
  protected readonly tmdbLists: TmdbLists;
  readonly #pool: SearchPool<CatalogueItems[Kind]>;
  readonly #pages: PagedTitles<CatalogueItems[Kind]>;
  /** Which entries are the same title. `copiesOf` leaves out the hidden ones. */
  readonly copies: TitleCopies<CatalogueItems[Kind]>;

  constructor(kind: Kind, name: string, parts: TitleParts<Kind>) {
    super(kind, name, parts);
    this.#parts = parts;
    this.copies = new TitleCopies({
      kind,
      lookups: this.lookups,
      rankOf: (title) => this.#rankOf(title),
      identities: parts.identities,
      playlistId: () => this.activePlaylistId,
    });
    this.tmdbLists = new TmdbLists(kind, parts.tmdb, () => {
      this.dropViews(...TMDB_VIEWS);
      this.notifyListeners();
      this.#addNamesToLists();
    });
    this.#pool = new SearchPool({
      fetch: async () => parts.sources.fetchSearchPool?.(kind),
      idsOf: (item) => this.idsOf(item),
      onLoaded: () => {
        this.log(`search pool ready: ${this.searchPool.length} ${kind}`);
        this.notifyListeners();
      },
      onFailed: (error) => void this.log('search pool failed:', toFailure(error).code),
    });
    this.#pages = new PagedTitles({
      pager: parts.pager,
      list: this,
      onChange: () => this.notifyListeners(),
      findTitles: (name) => parts.sources.findTitles?.(kind, name),
      isListed: (item) => this.itemById(this.idsOf(item)[0]!) !== null,
      add: (items) => {
        const grown = withNewTitles(kind, this.items, items);
        const dropped = this.showGrown(grown, pagedTitleLimit(parts.itemLimit));
        // They are fetched again when somebody opens their categories.
        parts.pager.forgetCategoryPages(dropped.flatMap(categoryIdsOf));
      },
    });
  }

  /** Increases whenever a lookup might give another result. */
  get lookupRevision() {
    return this.#lookupRevision;
  }

  /** The whole list in a light form, for devices that hold only part of it. Empty until it has been requested. */
  get searchPool() {
    return this.#pool.items;
  }

  /** Resolves when the index covers the current list, which takes a few seconds for a long one. */
  async titlesIndexed() {
    await this.#indexing?.done;
  }

  /** They also find hidden titles. By title key nothing new is found until `titlesIndexed` has resolved. */
  readonly lookups: TitleLookups<CatalogueItems[Kind]> = {
    byTmdbId: (tmdbId) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withTmdbId(tmdbId)) : this.#scanForTmdbId(tmdbId);
    },
    byTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withTitleKey(key)) : NO_TITLES;
    },
    byMainTitleKey: (key) => {
      const index = this.#index;
      return index ? this.#stillListed(index, index.withMainTitleKey(key)) : NO_TITLES;
    },
    languagesOf: (title) => this.versionsOf(title).flatMap(versionLanguages),
  };

  /** False for a title in a hidden category. */
  readonly isVisible = (title: CatalogueItems[Kind]) => !this.isHidden(title);

  /** Whether the provider delivers the list category by category, in pages that are loaded when opened. */
  get hasPages() {
    return this.#parts.activeProvider.client?.listsAll === false;
  }

  protected override get isPartial() {
    const { itemLimit } = this.parts;
    return this.hasPages || (itemLimit !== null && this.items.length >= itemLimit);
  }

  /** Whether a lookup that finds nothing means that the playlist lacks the title. */
  get canTellMissing() {
    return this.isComplete && this.#indexing === null;
  }

  /** Also finds titles that are only in the search pool. */
  byId(id: number) {
    return this.itemById(id) ?? this.#pool.byId(id);
  }

  /** The visible entries of the same title, which a playlist can have in several languages. The viewer's comes first. */
  copiesOf(entry: CatalogueItems[Kind]) {
    return this.copies.of(entry).filter(this.isVisible);
  }

  /**
   * Makes one title of the entries that have turned out to be the same. Rows lose tiles by it, so it is called while
   * nobody looks at them.
   */
  joinCopies() {
    if (this.copies.update()) this.notifyListeners();
  }

  /**
   * The title with the versions that may be offered: none of a hidden category, unless it is `ownId`, which the viewer has
   * been watching.
   */
  offered(title: CatalogueItems[Kind], ownId?: number): CatalogueItems[Kind] {
    return this.hiddenItems?.offered(title, ownId) ?? title;
  }

  /** Whether the version with that id may be offered. True for one that the list lacks. */
  offersVersion(id: number) {
    const title = this.byId(id);
    const offered = title && this.offered(title);
    return offered === title || offered!.versions.some((version) => idOfVersion(version) === id);
  }

  /** What the playlist calls a title in the viewer's language, when it lists the title in several. */
  translationOf({
    tmdbId,
    listedName = '',
    year = null,
  }: Partial<Pick<KnownTitle, 'tmdbId' | 'listedName' | 'year'>>) {
    const rows = isTmdbId(tmdbId) ? this.lookups.byTmdbId(tmdbId) : NO_TITLES;
    if (rows.every((row) => nameOfTitle(row) === listedName)) return null;
    const { season } = readTitleName(listedName);
    const copies = rows.filter((row) => isOfSeasonAndYear(row, season, year));
    const [best] = copies;
    const own = copies.find((row) => nameOfTitle(row) === listedName);
    if (!best || this.#rankOf(best) >= UNKNOWN_LANGUAGE) return null;
    return own && this.#rankOf(own) < UNKNOWN_LANGUAGE ? null : nameOfTitle(best);
  }

  /** What the provider's own name says of a listed title, with the year and the languages that it says elsewhere. */
  readName(item: PlaylistItem): TitleName | null {
    const id = catalogueIdOf(item, this.activePlaylistId);
    const entry = id === null ? null : this.byId(id);
    if (!entry) return null;
    const name = readTitleName(entry.rawName ?? entry.name);
    return { ...name, year: name.year ?? itemYear(entry), languages: this.lookups.languagesOf(entry) };
  }

  match(query: TitleQuery, { includesHidden = false }: MatchOptions = {}) {
    return findTitleMatch(this.lookups, query, includesHidden ? undefined : this.isVisible);
  }

  /** Yields increasingly complete details of a title. Ends silently when the playlist, profile or user changes. */
  abstract details(id: number, options?: DetailOptions): AsyncGenerator<TitleDetails[Kind], void>;

  /** Returns the last value of `details`, or null when there is none or the playlist has changed. */
  async load(id: number) {
    const ticket = this.takeTicket();
    let latest: TitleDetails[Kind] | null = null;
    for await (const detail of this.details(id)) latest = detail;
    return this.isStale(ticket) ? null : latest;
  }

  /** Caches a row until the list changes or titles in it turn out to be the same. */
  protected cachedRow<View>(name: string, make: () => View) {
    return this.cachedView(`${name} ${this.copies.revision}`, make);
  }

  /** The first titles that fit, in catalogue order. */
  protected firstTitles(isFit: (title: CatalogueItems[Kind]) => boolean) {
    return this.copies.oneOfEach(filtered(this.visibleItems(), isFit), ROW_LENGTH);
  }

  /** The titles for a row with the highest scores, best first, without those that are scored null. */
  protected highestTitles<Score extends string | number>(
    scoreOf: (title: CatalogueItems[Kind]) => Score | null,
    isFit = this.isRowTitle,
  ) {
    // Until the list is indexed, `isRowTitle` lets each language of a film pass.
    const highest = highestOf(this.visibleItems(), scoreOf, isFit, 2 * ROW_LENGTH);
    return this.copies.oneOfEach(highest, ROW_LENGTH);
  }

  /** Returns the first categories that have enough titles for a row. */
  protected categoriesWithItems(countOf: (categoryId: string) => number) {
    return this.cachedView('rows', () =>
      firstOf(this.visibleCategories(), ({ id }) => countOf(id) >= FEWEST_IN_ROW, MOST_CATEGORY_ROWS),
    );
  }

  get tmdbTrending() {
    return this.tmdbLists.trending;
  }

  /** The visible titles that TMDB lists as trending this week, with TMDB's backdrops. */
  get trendingRow() {
    return this.cachedView('trendingRow', () => this.#rowOf(this.#matchList(this.tmdbLists.trending)));
  }

  /** The same for TMDB's top-rated titles, in an order that changes with each load. */
  get topRatedRow() {
    return this.cachedView('topRatedRow', () => {
      if (!this.tmdbLists.topRated) return NO_TITLES;
      const matches = this.#matchList(this.tmdbLists.topRated);
      const row = this.#rowOf(matches);
      if (row.length >= FEWEST_TOP_RATED) return row;
      return [...row, ...this.topRatedFallback().filter((title) => !matches.has(title))].slice(0, ROW_LENGTH);
    });
  }

  /** Every visible title that is in TMDB's top-rated list. */
  get topRatedMatched() {
    return this.cachedView('topRatedMatched', () => [
      ...this.#matchList(this.tmdbLists.topRated ?? []).keys(),
    ]);
  }

  loadTrending() {
    return this.tmdbLists.loadTrending();
  }
  loadTopRated() {
    return this.tmdbLists.loadTopRated();
  }

  /** Loads TMDB's lists unless they are there. A list that failed to load is tried again. */
  async loadMissingTmdbRows() {
    const { tmdbLists } = this;
    await Promise.all([
      tmdbLists.trending.length === 0 && tmdbLists.loadTrending(),
      tmdbLists.topRated === null && tmdbLists.loadTopRated(),
    ]);
  }

  /** Called after a change of language. Reloads the rows that have been loaded before. */
  reloadTmdbRows() {
    return this.tmdbLists.reload();
  }

  /** The best titles by the provider's own ratings. */
  topRatedFallback() {
    return this.cachedRow('topRated', () => topRatedOf(this.visibleItems(), this.isRowTitle));
  }

  /** Whether a title may appear in the rows of the browsing screens. */
  readonly isRowTitle = (title: CatalogueItems[Kind]) => {
    const isFit = (entry: CatalogueItems[Kind]) => hasArtwork(entry) && this.isLatin(entry);
    if (!isFit(title)) return false;
    // Of a title in several languages, a row has one.
    const best = this.copies.tmdbIdOf(title) !== null && this.copiesOf(title).find(isFit);
    return !best || idOfTitle(best) === idOfTitle(title);
  };

  protected isLatin(title: CatalogueItems[Kind]) {
    // The previous list's index does not cover new titles.
    const index = this.#indexing ? null : this.#index;
    return index ? !index.isForeign(idOfTitle(title)) : isLatinName(nameOfTitle(title));
  }

  /**
   * Why a loaded list shows no title: it has none, or all lie in hidden categories. Null if it shows some, or if a
   * portal's categories may have titles on pages that were not loaded yet.
   */
  emptiness() {
    if (this.visibleItems().length > 0) return null;
    if (this.visibleCategories().some(({ id }) => this.hasMorePages(id))) return null;
    return this.items.length > 0 ? 'hidden' : 'none';
  }

  /** Loads the categories and the titles unless they are there already. */
  async loadMissing() {
    await Promise.all([
      this.categories.length === 0 && this.loadCategories(SHOW_STORED),
      this.items.length === 0 && this.loadItems(SHOW_STORED),
    ]);
  }

  async refresh() {
    await Promise.all([this.loadCategories({ force: true }), this.loadItems({ force: true })]);
  }

  isCategoryLoading(categoryId: string) {
    return this.#parts.pager.isCategoryLoading(categoryId);
  }
  hasMorePages(categoryId: string) {
    return this.hasPages && this.#parts.pager.hasMorePages(categoryId);
  }

  protected markCategoryExhausted(categoryId: string) {
    this.#parts.pager.markCategoryExhausted(categoryId);
  }

  /**
   * Fetches the next page of an opened category. Returns the number of titles received, or null when there was no
   * request or response. Rejects when a page fails. Scrolling then retries after a growing delay, `isRetry` at once.
   */
  async loadCategoryPage(categoryId: string, request?: PageRequest) {
    return this.hasPages && categoryId !== '' ? this.#pages.loadCategory(categoryId, request) : null;
  }

  /** Lets a provider that delivers its list in pages search all of it, and adds the titles found. */
  async searchProvider(name: string) {
    if (this.hasPages) await this.#pages.search(name);
  }

  /** While `searchProvider` runs. */
  get isSearching() {
    return this.#pages.isSearching;
  }

  /** Resolves when every title of the playlist can be found by its id, or when loading them has failed. */
  async ensureSearchPool() {
    if (this.parts.itemLimit !== null) await this.#pool.load();
  }

  protected override onHiddenChanged() {
    this.#lookupRevision++;
  }

  protected override onItemsChanged() {
    this.#lookupRevision++;
    if (this.items.length === 0) this.#index = null;
    this.#startIndexing();
  }

  /** Reloads the search pool along with the catalogue. */
  protected override onItemsLoaded() {
    this.#pool.reload();
  }

  override reset() {
    this.#pool.reset();
    this.#parts.pager.reset();
    this.tmdbLists.reset();
    this.copies.reset();
    super.reset();
  }

  override dispose() {
    this.#pool.reset();
    this.tmdbLists.reset();
    super.dispose();
  }

  protected override onCategoriesChanged() {
    this.dropViews('rows', 'categoryLanguages', 'languages');
    this.#ranks = null;
    this.#lookupRevision++;
  }

  /** What the provider says of each version of a title. */
  readonly versionsOf = (title: CatalogueItems[Kind]) =>
    listedVersionsOf(
      title,
      this.cachedView('categoryLanguages', () => languagesOfCategories(this.categories)),
    );

  /** The languages of the version with that id. Undefined when the list lacks it. */
  languagesOfVersion(id: number) {
    const title = this.byId(id);
    if (!title) return;
    const at = title.versions.findIndex((version) => idOfVersion(version) === id);
    const version = this.versionsOf(title)[Math.max(at, 0)];
    return version && versionLanguages(version);
  }

  /** Only titles that share a name or an id are ranked, which are few. */
  readonly #rankOf = (title: CatalogueItems[Kind]) => {
    const uiLanguage = this.parts.uiLanguage();
    if (this.#ranks?.uiLanguage !== uiLanguage) this.#ranks = { uiLanguage, ofTitle: new WeakMap() };
    const { ofTitle } = this.#ranks;
    const rank =
      ofTitle.get(title) ?? Math.min(...this.versionsOf(title).map((each) => languageRank(each, uiLanguage)));
    ofTitle.set(title, rank);
    return rank;
  };

  /** The previous list's index is used until the new one is built. It still finds the items that both lists share. */
  #startIndexing() {
    const { items } = this;
    if (items.length === 0) {
      this.#indexing = null;
      return;
    }
    const isWanted = () => this.#indexing === indexing && !this.isDisposed;
    const indexing = { done: Promise.resolve() };
    this.#indexing = indexing;
    indexing.done = TitleIndex.build(items, this.#rankOf, this.parts.work, isWanted)
      .then((index) => {
        if (!index || !isWanted()) return this.titlesIndexed();
        this.#indexing = null;
        this.#index = index;
        this.dropViews(...TMDB_VIEWS);
        this.#lookupRevision++;
        this.notifyListeners();
        this.#addNamesToLists();
      })
      .catch(ignoreExpectedFailure);
  }

  #addNamesToLists() {
    if (!this.#index || this.#indexing) return;
    void this.tmdbLists.addNames(this.otherLanguages);
  }

  /**
   * The languages besides the viewer's in which the playlist names titles without TMDB ids. Film data in these languages
   * helps to find such titles.
   */
  get otherLanguages() {
    const own = this.parts.uiLanguage();
    return this.#languages().filter((language) => language !== own);
  }

  #languages() {
    return this.cachedView('languages', () => {
      const { items } = this;
      const step = Math.ceil(items.length / SAMPLE_SIZE);
      const sample = items.filter((_, at) => at % step === 0);
      const counts = new Map<string, number>();
      for (const title of sample)
        if (!isTmdbId(title.tmdbId))
          for (const language of new Set(this.lookups.languagesOf(title)))
            counts.set(language, (counts.get(language) ?? 0) + 1);
      return languagesToSearch(counts, sample.length);
    });
  }

  #matchList(list: readonly ListedTitle[]) {
    const matches = new Map<CatalogueItems[Kind], ListedTitle>();
    for (const listed of list) {
      const item = this.match(listed)?.entry;
      if (item && !matches.has(item)) matches.set(item, listed);
    }
    return matches;
  }

  #rowOf(matches: ReadonlyMap<CatalogueItems[Kind], ListedTitle>): readonly CatalogueItems[Kind][] {
    return [...matches].slice(0, ROW_LENGTH).map(([item, { tmdbId, backdropUrl }]) => ({
      ...item,
      tmdbId: item.tmdbId ?? tmdbId,
      backdropUrl,
    }));
  }

  /** The previous list's index must not return a title whose id the provider has given to another one. */
  #stillListed(index: TitleIndex<CatalogueItems[Kind]>, titles: readonly CatalogueItems[Kind][]) {
    if (index.titles === this.items) return titles;
    return titles.flatMap((title) => {
      const listed = this.itemById(idOfTitle(title));
      return listed?.name === title.name && listed.tmdbId === title.tmdbId ? [listed] : [];
    });
  }

  /** Covers the first seconds, until the index is built. A page that opens then keeps the title that it is given. */
  #scanForTmdbId(tmdbId: number) {
    if (!isTmdbId(tmdbId)) return NO_TITLES;
    // Every card of a screen searches, and a typed array is much faster to scan than the objects.
    const ids = this.cachedView('tmdbIds', () => {
      const ids = new Float64Array(this.items.length);
      for (const [at, item] of this.items.entries()) ids[at] = item.tmdbId ?? 0;
      return ids;
    });
    const found: CatalogueItems[Kind][] = [];
    for (let at = ids.indexOf(tmdbId); at >= 0; at = ids.indexOf(tmdbId, at + 1)) found.push(this.items[at]!);
    return bestTitlesFirst(found, this.#rankOf);
  }
}

function* filtered<Item>(items: readonly Item[], isFit: (item: Item) => boolean) {
  for (const item of items) if (isFit(item)) yield item;
}
