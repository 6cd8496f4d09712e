import { setPriority } from 'node:os';
import sharp from 'sharp';
import type { PictureBox } from '#platform/contract.ts';

/**
 * Makes pictures small, in a process of its own: they come from anywhere, and a file that crashes or hangs what reads
 * it must not take the host along.
 */
export interface ShrinkRequest {
  id: number;
  file: Uint8Array;
  box: PictureBox;
}
export interface ShrinkResponse {
  id: number;
  /** Null: the file held none. Undefined: it took too long, which the next try may not. */
  picture: Uint8Array | null | undefined;
}

const MOST_PIXELS = 64_000_000;
const LONGEST_SECONDS = 8;

// Films and the page go first. Several pictures at a time make better use of the cores than several threads for one.
setPriority(10);
sharp.concurrency(1);
sharp.cache(false);
process.once('disconnect', () => process.exit());
process.on('message', async ({ id, file, box }: ShrinkRequest) => {
  const picture = await shrink(file, box).catch((error) =>
    String(error).includes('timeout') ? undefined : null,
  );
  process.send?.({ id, picture } satisfies ShrinkResponse);
});

async function shrink(file: Uint8Array, { width, height, fit }: PictureBox) {
  // What is cut off or slightly broken is shown as far as it goes. Of moving pictures the first one is taken.
  const source = sharp(file, { limitInputPixels: MOST_PIXELS, failOn: 'none', sequentialRead: true });
  const { format } = await source.metadata();
  return await source
    .autoOrient()
    .resize({
      width,
      height,
      fit: fit === 'contain' ? 'inside' : 'outside',
      // Only drawings gain by it.
      withoutEnlargement: format !== 'svg',
    })
    .timeout({ seconds: LONGEST_SECONDS })
    .webp({ quality: 82, effort: 2 })
    .toBuffer();
}
