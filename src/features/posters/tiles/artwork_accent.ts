import { useEffect, useState } from 'react';
import type { ArtworkPalettes } from '#kit/images/artwork_palettes.ts';
import { useImageServices } from '#kit/images/image_services.ts';

/**
 * The vibrant colour of a picture, else its dominant one. Remembered, so that
 * `useArtworkAccent` has it at once.
 */
export async function warmArtworkAccent(palettes: ArtworkPalettes, address: string | null | undefined) {
  const palette = address ? await palettes.paletteFor(address) : null;
  return palette?.vibrant ?? palette?.dominant ?? null;
}

/** Null until the colour is known, and when the picture has none. */
export function useArtworkAccent(address: string | null | undefined) {
  const { palettes } = useImageServices();
  const [found, setFound] = useState<{ address: typeof address; colour: string | null }>();
  useEffect(() => {
    let isCurrent = true;
    void warmArtworkAccent(palettes, address).then((colour) => isCurrent && setFound({ address, colour }));
    return () => {
      isCurrent = false;
    };
  }, [palettes, address]);
  return found && found.address === address ? found.colour : null;
}
