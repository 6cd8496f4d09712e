import { ArtworkPalettes } from '#kit/images/artwork_palettes.ts';
import { createPaletteExtractor } from '#kit/images/extract_palette.ts';
import type { ImageServices } from '#kit/images/image_services.ts';
import { decodedImageLimits, NetworkImages } from '#kit/images/network_images.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ImageServices {}
}

export default {
  images: ({ platform, device }) => new NetworkImages(platform, decodedImageLimits(device)),
  palettes: ({ platform, images }) =>
    new ArtworkPalettes(platform.preferences, createPaletteExtractor(images)),
} satisfies Builders<ImageServices>;
