import { useEffect } from 'react';
import type { HeroItem, TmdbImages } from '#features/metadata';
import { useImageServices } from '#kit/images/image_services.ts';
import { useDiscoveryLayout } from '../rails/home_poster_rail.tsx';
import { inOriginalSize } from './hero_rules.ts';

/** The pictures on screen load first. */
const DELAY_MS = 2000;

/**
 * Downloads the pictures of the hero's next title before its turn comes. The boxes are at least as large as
 * those on screen, because the host can make a smaller copy without another download.
 */
export function usePreloadedArtwork(item: HeroItem | null, found: TmdbImages | null | undefined) {
  const { images } = useImageServices();
  const layout = useDiscoveryLayout();
  useEffect(() => {
    if (!item) return;
    const preload = (address: string | null | undefined, width: number, height: number) =>
      void (address && images.preload(address, { width, height, fit: 'cover' }));
    const timer = setTimeout(() => {
      const backdrop = item.backdropUrl || found?.backdrops[0];
      if (layout === 'phone') preload(item.posterUrl, 214, 320);
      preload(
        backdrop && layout === 'desktop' ? inOriginalSize(backdrop) : backdrop,
        innerWidth,
        innerHeight,
      );
      preload(item.logoUrl || found?.logos[0], 480, 150);
    }, DELAY_MS);
    return () => clearTimeout(timer);
  }, [images, layout, item, found]);
}
