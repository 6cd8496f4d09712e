import {
  type CatalogueTitle,
  type FilmStore,
  type LoadOptions,
  SeriesStore,
  type TitleQuery,
} from '#features/catalogue';

const SHOW_STORED = { mode: 'swr' } as const;

/** The films or the series of the active playlist, behind the same names. */
export class CatalogSource {
  readonly isSeries: boolean;

  constructor(readonly store: FilmStore | SeriesStore) {
    this.isSeries = store instanceof SeriesStore;
  }

  /** Without those of hidden categories. The array keeps its identity until its content changes. */
  visibleTitles(): readonly CatalogueTitle[] {
    const { store: provider } = this;
    return provider instanceof SeriesStore ? provider.visibleSeries() : provider.visibleMovies();
  }

  /**
   * Why a loaded list shows no title: it has none, or all lie in hidden categories. Null if it shows some, or if a
   * portal's categories may have titles on pages that were not loaded yet.
   */
  emptiness() {
    const { store: provider } = this;
    if (this.visibleTitles().length > 0) return null;
    if (provider.visibleCategories().some(({ id }) => provider.hasMorePages(id))) return null;
    return provider.items.length > 0 ? 'hidden' : 'none';
  }

  /** Also finds hidden titles. */
  findMatch(query: TitleQuery): CatalogueTitle | null {
    return this.store.match(query, { includesHidden: true })?.entry ?? null;
  }

  isVisible(title: CatalogueTitle) {
    return this.store.isVisible(title as never);
  }

  /** Loads the categories and the titles unless they are there already. */
  async loadMissing() {
    const { store: provider } = this;
    await Promise.all([
      provider.categories.length === 0 && provider.loadCategories(SHOW_STORED),
      provider.items.length === 0 && this.#loadTitles(SHOW_STORED),
    ]);
  }

  async refreshCatalog() {
    await Promise.all([this.store.loadCategories({ force: true }), this.#loadTitles({ force: true })]);
  }

  /** Returns the number of titles received, or null when no page arrived. */
  loadPortalCategory(ids: string, request: { loadMore?: boolean; isRetry?: boolean } = {}) {
    const { store: provider } = this;
    return provider instanceof SeriesStore
      ? provider.loadSeriesCategoryPage(ids, request)
      : provider.loadMovieCategoryPage(ids, request);
  }

  #loadTitles(options: LoadOptions) {
    const { store: provider } = this;
    return provider instanceof SeriesStore ? provider.loadSeries(options) : provider.loadMovies(options);
  }
}
