import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { createGunzip, createGzip } from 'node:zlib';
import { MINUTE_MS } from '../../durations.ts';
import { ask } from './ask.ts';

const KEPT_MS = 5 * MINUTE_MS;
const DOWNLOAD_MS = 120_000;
/** Compressed. Some servers send lists without an end. */
const MOST_BYTES = 100 * 2 ** 20;
const PIECE_BYTES = 2 ** 18;

interface Download {
  /** Null when no usable response came. Rejects when it broke off. */
  readonly pieces: Promise<Uint8Array[] | null>;
  isOver: boolean;
}
const downloads = new Map<string, Download>();

/**
 * Downloads a list whole. A new one is counted, matched with the film data and searched for its guide, all
 * within a few minutes, so these share one download. It is kept compressed, at about an eighth of its
 * length. `isNew` asks for one that has not ended yet. Returns null when no usable response came, and
 * rejects when it broke off.
 */
export async function downloadList(address: string, { isNew = false } = {}) {
  const known = downloads.get(address);
  const { pieces: downloaded } = !known || (isNew && known.isOver) ? begin(address) : known;
  const pieces = await downloaded;
  return pieces && Readable.from(pieces).pipe(createGunzip());
}

/** Whether `downloadList` would cost the provider nothing. */
export const isDownloaded = (address: string) => downloads.has(address);

function begin(address: string) {
  const download: Download = { pieces: fetchCompressed(address), isOver: false };
  downloads.set(address, download);
  const forget = () => void (downloads.get(address) === download && downloads.delete(address));
  download.pieces
    .then((pieces) => {
      download.isOver = true;
      if (pieces) setTimeout(forget, KEPT_MS).unref();
      else forget();
    })
    .catch(forget);
  return download;
}

async function fetchCompressed(address: string) {
  const body = await ask(address, { timeoutMs: DOWNLOAD_MS });
  if (!body) return null;
  const pieces: Uint8Array[] = [];
  let bytes = 0;
  await pipeline(Readable.from(inLargePieces(body)), createGzip({ level: 1 }), async (compressed) => {
    for await (const piece of compressed) {
      bytes += piece.length;
      if (bytes > MOST_BYTES) throw new Error('The list has no end');
      pieces.push(piece);
    }
  });
  return pieces;
}

/**
 * A connection that pauses for each of its small pieces to be compressed takes ten times
 * as long: 38 s in place of 3.
 */
async function* inLargePieces(body: AsyncIterable<Uint8Array>) {
  let [held, bytes]: [Uint8Array[], number] = [[], 0];
  for await (const piece of body) {
    held.push(piece);
    bytes += piece.length;
    if (bytes < PIECE_BYTES) continue;
    yield Buffer.concat(held);
    [held, bytes] = [[], 0];
  }
  yield Buffer.concat(held);
}
