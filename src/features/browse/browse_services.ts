import type { Destinations } from '#core/services/destinations.ts';
import type { TitleKind } from '#core/titles.ts';
import {
  type CatalogueServices,
  type FilmStore,
  type SeriesStore,
  type TitleLinks,
  titlesOf,
} from '#features/catalogue';
import type { LauncherServices } from '#features/launcher';
import type { CardItem, LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { PlaylistServices } from '#features/playlists';
import type { PosterServices } from '#features/posters';
import type { ImageServices } from '#kit/images/image_services.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { CategoryIndexCache } from './data/category_index.ts';
import type { FilmRows } from './data/film_rows.ts';
import type { SeriesRows } from './data/series_rows.ts';
import type { HubStore } from './hub_data/hub_store.ts';

export interface BrowseServices {
  readonly categoryIndexes: CategoryIndexCache;
  readonly titleRows: { readonly films: FilmRows; readonly series: SeriesRows };
}
export const useBrowse = servicesHook<
  BrowseServices &
    KitServices &
    ImageServices &
    PlaylistServices &
    MetadataServices &
    CatalogueServices &
    LibraryServices &
    PosterServices &
    LauncherServices & {
      readonly hubs: HubStore<CardItem>;
      readonly titleLinks: TitleLinks;
      readonly destinations: Destinations;
    }
>();

export type FilmsOrSeries = FilmStore | SeriesStore;

export const useTitleStore = (kind: TitleKind): FilmsOrSeries => titlesOf(useBrowse(), kind);
