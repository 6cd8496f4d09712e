import { setPriority } from 'node:os';
import sharp, { type Sharp } from 'sharp';
import type { PictureBox } from '#platform/contract.ts';
import { MemoryBudget } from './memory_budget.ts';

/**
 * Resizes pictures in a separate process. They come from anywhere, and a file that crashes or hangs the
 * decoder must not take the host down.
 */
export interface ShrinkRequest {
  id: number;
  file: Uint8Array;
  box: PictureBox;
}
export interface ShrinkResponse {
  id: number;
  /** Null when the file is no picture. Undefined when decoding timed out and a retry may succeed. */
  picture: Uint8Array | null | undefined;
}

const MOST_PIXELS = 64_000_000;
const PIXEL_BYTES = 4;
const MOST_BYTES_AT_A_TIME = 256 * 2 ** 20;
const LONGEST_SECONDS = 8;

// Playback and the page have priority. One thread per picture uses the cores better than several.
setPriority(10);
sharp.concurrency(1);
sharp.cache(false);
const budget = new MemoryBudget(MOST_BYTES_AT_A_TIME);
process.once('disconnect', () => process.exit());
process.on('message', async ({ id, file, box }: ShrinkRequest) => {
  const picture = await shrink(file, box).catch((error) =>
    String(error).includes('timeout') ? undefined : null,
  );
  process.send?.({ id, picture } satisfies ShrinkResponse);
});

async function shrink(file: Uint8Array, { width, height, fit }: PictureBox) {
  // Truncated or slightly damaged files are decoded as far as possible. Animations give their first frame.
  const source = sharp(file, { limitInputPixels: MOST_PIXELS, failOn: 'none', sequentialRead: true });
  // A small file can hold a huge picture, which is decoded whole.
  const { format, width: ownWidth, height: ownHeight } = await source.metadata();
  const decode = () => resize(source, { width, height, fit }, format);
  return budget.run(ownWidth * ownHeight * PIXEL_BYTES, decode);
}

const resize = (source: Sharp, { width, height, fit }: PictureBox, format: string) =>
  source
    .autoOrient()
    .resize({
      width,
      height,
      fit: fit === 'contain' ? 'inside' : 'outside',
      // Only vector drawings gain from being enlarged.
      withoutEnlargement: format !== 'svg',
    })
    .timeout({ seconds: LONGEST_SECONDS })
    .webp({ quality: 82, effort: 2 })
    .toBuffer();
