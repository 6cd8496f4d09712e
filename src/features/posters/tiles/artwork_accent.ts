import { useEffect, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { choosePicture, type PictureFrame } from '#kit/images/choose_picture.ts';
import { type ImageServices, useImageServices } from '#kit/images/image_services.ts';

/** A title, or the address of any picture. */
type Artwork = TitleLook | string | null | undefined;

/**
 * The vibrant colour of a picture, else its dominant one. Remembered, so that
 * `useArtworkAccent` has it at once.
 */
export async function warmArtworkAccent(
  { images, palettes }: ImageServices,
  artwork: Artwork,
  frame: PictureFrame = 'hero',
) {
  const title = typeof artwork === 'string' ? { name: '', posterUrl: artwork, backdropUrl: null } : artwork;
  const missing = new Set<string>();
  while (title) {
    const { kind, address } = choosePicture(title, frame, images.shapeOf);
    if (!address || kind === 'colours' || missing.has(address)) break;
    const palette = await palettes.paletteFor(address);
    if (palette) return palette.vibrant ?? palette.dominant;
    // If the address was dead, the title may have another picture.
    missing.add(address);
  }
  return null;
}

/** The accent of what the frame shows. Null until it is known, and when there is none. */
export function useArtworkAccent(artwork: Artwork, frame: PictureFrame = 'hero') {
  const services = useImageServices();
  const key = JSON.stringify(artwork ?? null);
  const [found, setFound] = useState<{ key: string; colour: string | null }>();
  useEffect(() => {
    let isCurrent = true;
    void warmArtworkAccent(services, JSON.parse(key), frame).then(
      (colour) => isCurrent && setFound({ key, colour }),
    );
    return () => {
      isCurrent = false;
    };
  }, [services, key, frame]);
  return found && found.key === key ? found.colour : null;
}
