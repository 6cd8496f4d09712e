import { Failure, type ImageCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';
import { HttpRequests } from '../requests/requests.ts';
import { CardImageCache, imageFolder } from './card_image_cache.ts';
import { PictureShrinker } from './picture_shrinker.ts';

const LARGEST_FILE_BYTES = 25_000_000;
const LONGEST_DOWNLOAD_MS = 30_000;
/** In device pixels: more than any screen shows. */
const LARGEST_SIDE = 4096;

export function createImages(folders: Folders): Ability<ImageCalls> {
  const requests = new HttpRequests();
  const shrinker = new PictureShrinker();
  const cache = new CardImageCache({
    folder: imageFolder(folders),
    download: (address) => download(requests, address),
    shrink: (file, box) => shrinker.shrink(file, box),
  });
  return {
    connect: () => ({
      async imagePrepare(address, { width, height, fit }) {
        const side = (length: number) => Math.min(LARGEST_SIDE, Math.max(1, Math.round(length) || 1));
        const box = {
          width: side(width),
          height: side(height),
          fit: fit === 'contain' ? fit : 'cover',
        } as const;
        const name = await cache.prepare(String(address), box);
        return name && `/images/${name}`;
      },
    }),
    async close() {
      shrinker.close();
      await requests.close();
      await cache.close();
    },
  };
}

async function download(requests: HttpRequests, address: string) {
  const limit = AbortSignal.timeout(LONGEST_DOWNLOAD_MS);
  const question = {
    address,
    connectMs: 8_000,
    headMs: 15_000,
    bodyMs: 10_000,
    maxBytes: LARGEST_FILE_BYTES,
  };
  try {
    const { status, body } = await requests.ask(question, limit);
    const pieces: Uint8Array[] = [];
    // The body of an error response is read too, or its connection would stay open.
    for await (const piece of body) pieces.push(piece);
    if (status !== 200) throw new Failure('unavailable', `status ${status}`);
    return Buffer.concat(pieces);
  } catch (error) {
    throw limit.aborted ? new Failure('timeout') : error;
  }
}
