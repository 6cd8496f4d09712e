import type { CatalogueServices } from '#features/catalogue';
import type { LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { ImageServices } from '#kit/images/image_services.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ArtworkPrefetcher } from './tiles/artwork_prefetcher.ts';

export interface PosterServices {
  readonly artworkPrefetcher: ArtworkPrefetcher;
}
export const usePosters = servicesHook<
  PosterServices & KitServices & ImageServices & MetadataServices & CatalogueServices & LibraryServices
>();
