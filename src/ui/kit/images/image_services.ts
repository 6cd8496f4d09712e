/*
 * Gives components the picture loader and the palettes through one hook, as a single set of
 * services.
 */
import { servicesHook } from '../services_context.ts';
import type { ArtworkPalettes } from './artwork_palettes.ts';
import type { NetworkImages } from './network_images.ts';

export interface ImageServices {
  readonly images: NetworkImages;
  readonly palettes: ArtworkPalettes;
}
export const useImageServices = servicesHook<ImageServices>();
