import type { CatalogueServices } from '#features/catalogue';
import { type LibraryServices, titleOfProgress } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { ImageServices } from '#kit/images/image_services.ts';
import { preloadTitle } from '#kit/images/use_title_picture.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { DESIGN_WIDTH } from '#kit/layout/tv_scale.ts';
import { TV_RESUME } from '#kit/tv_detail/tv_resume_picture.tsx';
import { LOGO_SIZE } from '../rails/channel_shelf.tsx';

const MOST_PER_RAIL = 8;

/**
 * Loads the first pictures of continue watching and of the favourite channels, one at a
 * time and in the size shown.
 */
export async function preloadHomePictures(
  services: Pick<LibraryServices, 'watchProgress'> &
    Pick<CatalogueServices, 'liveTv'> &
    Pick<MetadataServices, 'shownTitles'> &
    Pick<ImageServices, 'images'> &
    Pick<KitServices, 'device'>,
) {
  const { watchProgress, liveTv, shownTitles, images } = services;
  const scale = innerWidth / DESIGN_WIDTH;
  const tile = { width: TV_RESUME.width * scale, height: TV_RESUME.height * scale };
  for (const entry of watchProgress.continueWatchingItems.slice(0, MOST_PER_RAIL))
    await preloadTitle(services, shownTitles.of(titleOfProgress(entry)), 'wide', tile);

  const logo = { width: LOGO_SIZE * scale, height: LOGO_SIZE * scale, fit: 'contain' } as const;
  const logos = liveTv.favouriteChannels().flatMap((channel) => channel.logo || []);
  for (const address of logos.slice(0, MOST_PER_RAIL)) await images.preload(address, logo);
}
