import type { CatalogueServices } from '#features/catalogue';
import type { LibraryServices } from '#features/library';
import type { ImageServices } from '#kit/images/image_services.ts';
import { DESIGN_WIDTH } from '#kit/layout/tv_scale.ts';
import { TV_RESUME } from '#kit/tv_detail/tv_resume_picture.tsx';
import type { PictureBox } from '#platform/contract.ts';
import { LOGO_SIZE } from '../rails/live_now_rail.tsx';

const MOST_PER_RAIL = 8;

/**
 * Loads the first pictures of continue watching and of the favourite channels, one at a
 * time and in the size shown.
 */
export async function preloadHomePictures({
  watchProgress,
  liveTv,
  images,
}: Pick<LibraryServices, 'watchProgress'> &
  Pick<CatalogueServices, 'liveTv'> &
  Pick<ImageServices, 'images'>) {
  const scale = innerWidth / DESIGN_WIDTH;
  async function preload(
    addresses: readonly (string | null | undefined)[],
    { width, height, fit }: PictureBox,
  ) {
    const box = { width: width * scale, height: height * scale, fit };
    for (const address of addresses.flatMap((given) => given || []).slice(0, MOST_PER_RAIL))
      await images.preload(address, box);
  }
  await preload(
    watchProgress.continueWatchingItems.map(({ backdropUrl, posterUrl }) => backdropUrl || posterUrl),
    { ...TV_RESUME, fit: 'cover' },
  );
  await preload(
    liveTv.favouriteChannels().map(({ logo }) => logo),
    { width: LOGO_SIZE, height: LOGO_SIZE, fit: 'contain' },
  );
}
