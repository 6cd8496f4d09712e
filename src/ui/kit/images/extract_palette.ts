/*
 * Finds a picture's dominant and vibrant colours from a small copy of it. The copy is drawn on an
 * offscreen canvas, and its pixels are counted in coarse groups of similar shades. Null means that
 * no picture came, whereas a picture without opaque pixels gives a palette whose two colours are
 * null.
 */
import type { ArtworkPalette, ExtractPalette } from './artwork_palettes.ts';
import type { NetworkImages } from './network_images.ts';

/** The picture's longer side in pixels. */
const DETAIL = 48;
const MOST_COLOURS = 6;

/** Reads the colours from the picture's pixels. */
export const createPaletteExtractor =
  (images: NetworkImages): ExtractPalette =>
  async (address) => {
    const place = await images.load(address, { width: DETAIL, height: DETAIL, fit: 'contain' });
    if (!place) return null;
    const image = new Image();
    image.src = place;
    await image.decode();
    // The copy can exceed `DETAIL`, since `load` rounds up in device pixels: 48 becomes 54 at a
    // ratio of 1. The limit of 1 prevents enlarging, and rounding up keeps a very thin side at one
    // pixel or more.
    const scale = Math.min(DETAIL / image.naturalWidth, DETAIL / image.naturalHeight, 1);
    const [w, h] = [image.naturalWidth * scale, image.naturalHeight * scale].map((side) => Math.ceil(side));
    const canvas = new OffscreenCanvas(w!, h!).getContext('2d', { willReadFrequently: true })!;
    canvas.drawImage(image, 0, 0, w!, h!);
    return paletteOf(canvas.getImageData(0, 0, w!, h!).data);
  };

/** `pixels` holds RGBA values. */
export function paletteOf(pixels: Uint8ClampedArray): ArtworkPalette {
  // Shades that differ only in their low bits are grouped and averaged.
  const shades = new Map<number, { count: number; red: number; green: number; blue: number }>();
  for (let i = 0; i < pixels.length; i += 4) {
    const [red = 0, green = 0, blue = 0, opacity = 0] = pixels.subarray(i, i + 4);
    if (opacity < 128) continue;
    // Three high bits of each channel make up the key, so 200, 100, 50 gives 6, 3, 1 and the key
    // 409.
    const key = ((red >> 5) << 6) | ((green >> 5) << 3) | (blue >> 5);
    const shade = shades.get(key) ?? { count: 0, red: 0, green: 0, blue: 0 };
    shade.count++;
    shade.red += red;
    shade.green += green;
    shade.blue += blue;
    shades.set(key, shade);
  }
  const colours = [...shades.values()]
    .sort((one, other) => other.count - one.count)
    .slice(0, MOST_COLOURS)
    .map(({ count, red, green, blue }) => [red / count, green / count, blue / count]);
  // Only the most frequent groups are searched, so a rare vivid shade leaves `vibrant` null.
  return { dominant: asText(colours[0]), vibrant: asText(colours.find(isVibrant)) };
}

function isVibrant(colour: readonly number[]) {
  const [least, most] = [Math.min(...colour) / 255, Math.max(...colour) / 255];
  const lightness = (least + most) / 2;
  // Black and white give 0 / 0 here, but the lightness test rejects them.
  const saturation = (most - least) / (1 - Math.abs(2 * lightness - 1));
  return lightness >= 0.3 && lightness <= 0.7 && saturation >= 0.35;
}

const asText = (colour: readonly number[] | undefined) =>
  colour ? `#${colour.map((part) => Math.round(part).toString(16).padStart(2, '0')).join('')}` : null;
