import { type RefObject, useEffect, useEffectEvent } from 'react';
import { type HeroItem, type TmdbImages, useShownTitle } from '#features/metadata';
import type { PictureFrame } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { preloadTitle } from '#kit/images/use_title_picture.ts';
import { useKit } from '#kit/kit_services.ts';
import { lookOfHero } from './hero_rules.ts';

/** The pictures on screen load first. */
const DELAY_MS = 2000;

/** Downloads the pictures of the hero's next title before its turn comes, for the frames that `hero` has now. */
export function usePreloadedArtwork(
  hero: RefObject<HTMLElement | null>,
  next: HeroItem,
  { isWanted, found }: { isWanted: boolean; found: TmdbImages | null | undefined },
) {
  const { images } = useImageServices();
  const { device } = useKit();
  const shown = useShownTitle(next, { isWide: true, isNear: isWanted });
  const { posterUrl, backdropUrl } = lookOfHero(next, shown);
  const logoUrl = next.logoUrl || found?.logos[0];
  const preload = useEffectEvent(() => {
    for (const frame of hero.current?.querySelectorAll<HTMLElement>('[data-frame]') ?? [])
      void preloadTitle(
        { images, device },
        { name: shown.name, posterUrl, backdropUrl },
        frame.dataset.frame as PictureFrame,
        frame.getBoundingClientRect(),
      );
    if (logoUrl) void images.preload(logoUrl, { width: 480, height: 150, fit: 'cover' });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a picture that is found later is loaded, too
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(preload, DELAY_MS);
    return () => clearTimeout(timer);
  }, [isWanted, next, posterUrl, backdropUrl, logoUrl]);
}
