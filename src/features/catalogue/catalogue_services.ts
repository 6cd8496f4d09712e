import { servicesHook } from '#kit/services_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { EpisodeSeriesMemory } from './details/episode_series_memory.ts';
import type { HiddenCategoriesProvider } from './hidden/hidden_categories_provider.ts';
import type { LiveTvProvider } from './live/live_tv_provider.ts';
import type { CatalogMatcher } from './matching/catalog_matcher.ts';
import type { SeriesProvider } from './providers/series_provider.ts';
import type { VodProvider } from './providers/vod_provider.ts';

export interface CatalogueServices {
  readonly liveTv: LiveTvProvider;
  readonly films: VodProvider;
  readonly series: SeriesProvider;
  readonly catalogMatcher: CatalogMatcher;
  readonly hiddenCategories: HiddenCategoriesProvider;
  readonly episodeSeries: EpisodeSeriesMemory;
}
export const useCatalogue = servicesHook<CatalogueServices>();

/** Returns the matcher, and renders the component again whenever a lookup may give another result. */
export function useCatalogMatcher() {
  const { catalogMatcher } = useCatalogue();
  useNotifier(catalogMatcher, (matcher) => matcher.titleKeyRevision);
  return catalogMatcher;
}
