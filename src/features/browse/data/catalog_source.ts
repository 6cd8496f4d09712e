import {
  type CatalogueTitle,
  type LoadOptions,
  SeriesProvider,
  type TitleQuery,
  type VodProvider,
} from '#features/catalogue';

const SHOW_STORED = { mode: 'swr' } as const;

/** The films or the series of the active playlist, behind the same names. */
export class CatalogSource {
  readonly isSeries: boolean;

  constructor(readonly provider: VodProvider | SeriesProvider) {
    this.isSeries = provider instanceof SeriesProvider;
  }

  /** Without those of hidden categories. The array keeps its identity until its content changes. */
  visibleTitles(): readonly CatalogueTitle[] {
    const { provider } = this;
    return provider instanceof SeriesProvider ? provider.visibleSeries() : provider.visibleMovies();
  }

  /**
   * Why a loaded list shows no title: it has none, or all lie in hidden categories. Null if it shows some, or if a
   * portal's categories may have titles on pages that were not loaded yet.
   */
  emptiness() {
    const { provider } = this;
    if (this.visibleTitles().length > 0) return null;
    if (provider.visibleCategories().some(({ id }) => provider.hasMorePages(id))) return null;
    return provider.items.length > 0 ? 'hidden' : 'none';
  }

  /** Also finds hidden titles. */
  findMatch(query: TitleQuery): CatalogueTitle | null {
    return this.provider.match(query, { includesHidden: true })?.entry ?? null;
  }

  isVisible(title: CatalogueTitle) {
    return this.provider.isVisible(title as never);
  }

  /** Loads the categories and the titles unless they are there already. */
  async loadMissing() {
    const { provider } = this;
    await Promise.all([
      provider.categories.length === 0 && provider.loadCategories(SHOW_STORED),
      provider.items.length === 0 && this.#loadTitles(SHOW_STORED),
    ]);
  }

  async refreshCatalog() {
    await Promise.all([this.provider.loadCategories({ force: true }), this.#loadTitles({ force: true })]);
  }

  /** Returns the number of titles received, or null when no page arrived. */
  loadPortalCategory(ids: string, request: { loadMore?: boolean; isRetry?: boolean } = {}) {
    const { provider } = this;
    return provider instanceof SeriesProvider
      ? provider.loadSeriesCategoryPage(ids, request)
      : provider.loadMovieCategoryPage(ids, request);
  }

  #loadTitles(options: LoadOptions) {
    const { provider } = this;
    return provider instanceof SeriesProvider ? provider.loadSeries(options) : provider.loadMovies(options);
  }
}
