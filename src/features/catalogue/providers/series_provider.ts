import { type CatalogueParts, CatalogueProvider } from './catalogue_provider.ts';
import type { LoadOptions } from './load_ticket.ts';

/** The series of the active playlist. */
export class SeriesProvider extends CatalogueProvider<'series'> {
  constructor(parts: CatalogueParts) {
    super('series', 'SeriesProvider', parts);
  }

  get series() {
    return this.items;
  }

  loadSeries(options?: LoadOptions) {
    return this.loadItems(options);
  }
  refreshSeriesInBackground() {
    return this.refreshItemsInBackground();
  }
  /** At most once in ten minutes. */
  revalidateSeries() {
    return this.revalidate();
  }
  resetSeriesProvider() {
    this.reset();
  }
}
