import { servicesHook } from '#kit/services_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ProviderHealth } from '#provider/provider_health.ts';
import type { EpisodeLists } from './details/episode_lists.ts';
import type { EpisodeSeriesMemory } from './details/episode_series_memory.ts';
import type { HiddenCategoriesStore } from './hidden/hidden_categories_store.ts';
import type { LiveTvStore } from './live/live_tv_store.ts';
import type { CatalogueMatcher } from './matching/catalogue_matcher.ts';
import type { FilmStore } from './stores/film_store.ts';
import type { SeriesStore } from './stores/series_store.ts';

export interface CatalogueServices {
  readonly liveTv: LiveTvStore;
  readonly films: FilmStore;
  readonly series: SeriesStore;
  readonly catalogueMatcher: CatalogueMatcher;
  readonly hiddenCategories: HiddenCategoriesStore;
  readonly episodeSeries: EpisodeSeriesMemory;
  readonly episodeLists: EpisodeLists;
  readonly providerHealth: ProviderHealth;
}
export const useCatalogue = servicesHook<CatalogueServices>();

/** Returns the matcher, and renders the component again whenever a lookup may give another result. */
export function useCatalogueMatcher() {
  const { catalogueMatcher } = useCatalogue();
  useNotifier(catalogueMatcher, (matcher) => matcher.titleKeyRevision);
  return catalogueMatcher;
}
