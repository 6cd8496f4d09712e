import { type CatalogueParts, CatalogueProvider } from './catalogue_provider.ts';
import type { LoadOptions, LoadTicket } from './load_ticket.ts';

const RETRY_MS = 8000;

/** The films of the active playlist. */
export class VodProvider extends CatalogueProvider<'movies'> {
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: CatalogueParts) {
    super('movies', 'VodProvider', parts);
  }

  get movies() {
    return this.items;
  }

  loadMovies(options?: LoadOptions) {
    return this.loadItems(options);
  }
  refreshMoviesInBackground() {
    return this.refreshItemsInBackground();
  }
  /** At most once in ten minutes. */
  revalidateMovies() {
    return this.revalidate();
  }
  resetVodProvider() {
    this.reset();
  }

  /** Once, and again only after films have come: many servers are busy for a moment. */
  protected override onLoadFailed(ticket: LoadTicket) {
    if (this.movies.length > 0 || this.#retry !== undefined) return;
    this.#retry = setTimeout(() => {
      if (!this.isStale(ticket) && this.movies.length === 0) void this.loadMovies({ force: true });
    }, RETRY_MS);
  }

  protected override onItemsChanged() {
    clearTimeout(this.#retry);
    this.#retry = undefined;
  }

  override dispose() {
    clearTimeout(this.#retry);
    super.dispose();
  }
}
