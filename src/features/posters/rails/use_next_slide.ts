import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import type { PictureFrame } from '#kit/images/choose_picture.ts';
import { useImageServices } from '#kit/images/image_services.ts';
import { preloadTitle } from '#kit/images/use_title_picture.ts';
import { useKit } from '#kit/kit_services.ts';

/** The pictures on screen load first. */
const DELAY_MS = 2000;

/**
 * The slide to which a hero turns by itself. `passOver` moves on to the one after it, until the hero shows another
 * slide.
 */
export function useNextSlide<Slide>(slides: readonly Slide[], index: number) {
  const [passed, setPassed] = useState<{ after: Slide | undefined; count: number }>();
  const count = passed && passed.after === slides[index] ? passed.count : 0;
  const next = (index + 1 + count) % slides.length;
  return { next, passOver: () => setPassed({ after: slides[index], count: count + 1 }) };
}

export interface HeroPictures {
  readonly look: TitleLook;
  /** Undefined while it is asked for. */
  readonly logoUrl: string | null | undefined;
}

/**
 * Downloads the pictures of a hero's next title before its turn comes, for the frames that `hero` has now. Returns
 * whether they are there, and calls `onMissing` if the title has no picture that loads.
 */
export function usePreloadedHero(
  hero: RefObject<HTMLElement | null>,
  { look, logoUrl }: HeroPictures,
  { isWanted, onMissing }: { isWanted: boolean; onMissing: () => void },
) {
  const { images } = useImageServices();
  const { device } = useKit();
  const [loadedKey, setLoadedKey] = useState<string | null>(null);
  const isKnown = look.name !== null && look.backdropUrl !== undefined && logoUrl !== undefined;
  const key = isKnown ? JSON.stringify([look, logoUrl]) : null;
  const preload = useEffectEvent(async (isCurrent: () => boolean) => {
    const logo = logoUrl && images.preload(logoUrl, { width: 480, height: 150, fit: 'cover' });
    const frames = [...(hero.current?.querySelectorAll<HTMLElement>('[data-frame]') ?? [])];
    const found = await Promise.all(
      frames.map((frame) =>
        preloadTitle(
          { images, device },
          look,
          frame.dataset.frame as PictureFrame,
          frame.getBoundingClientRect(),
        ),
      ),
    );
    await logo;
    if (!isCurrent()) return;
    if (found.some(Boolean)) setLoadedKey(key);
    else onMissing();
  });
  useEffect(() => {
    if (!isWanted || key === null) return;
    let isCurrent = true;
    const timer = setTimeout(() => void preload(() => isCurrent), DELAY_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [isWanted, key]);
  return key !== null && key === loadedKey;
}
