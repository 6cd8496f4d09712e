import { PassThrough, Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { createGunzip, createGzip } from 'node:zlib';
import { MINUTE_MS } from '../../durations.ts';
import { askWithStatus, LIST_MS } from './ask.ts';

const KEPT_MS = 5 * MINUTE_MS;
/** Compressed. Some servers send lists without an end. */
const MOST_BYTES = 100 * 2 ** 20;
const PIECE_BYTES = 2 ** 18;

interface DownloadedList {
  readonly pieces: readonly Uint8Array[];
  readonly contentType: string;
  /** All the bytes have come that the server had announced, so the list is whole however it ends. */
  readonly isWhole: boolean;
}
interface Download {
  /** Null when no usable response came. Rejects when it broke off. */
  readonly list: Promise<DownloadedList | null>;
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
  const list = await (!known || (isNew && known.isOver) ? begin(address) : known).list;
  if (!list) return null;
  const { pieces, ...facts } = list;
  return { body: Readable.from(pieces).pipe(createGunzip()), ...facts };
}

/** For a list that may be only a part: the next reading has to be another answer. */
export const forgetDownload = (address: string) => void downloads.delete(address);

/** Whether `downloadList` would cost the provider nothing. */
export const isDownloaded = (address: string) => downloads.has(address);

function begin(address: string) {
  const download: Download = { list: fetchCompressed(address), isOver: false };
  downloads.set(address, download);
  const forget = () => void (downloads.get(address) === download && downloads.delete(address));
  download.list
    .then((list) => {
      download.isOver = true;
      if (list) setTimeout(forget, KEPT_MS).unref();
      else forget();
    })
    .catch(forget);
  return download;
}

async function fetchCompressed(address: string): Promise<DownloadedList | null> {
  const { body, contentType = '', length } = await askWithStatus(address, { timeoutMs: LIST_MS });
  if (!body) return null;
  const pieces: Uint8Array[] = [];
  let [bytes, received] = [0, 0];
  const list = inLargePieces(body);
  const first = (await list.next()).value ?? new Uint8Array();
  async function* whole() {
    received += first.length;
    yield first;
    for await (const piece of list) {
      received += piece.length;
      yield piece;
    }
  }
  // Some lists are gzip files themselves.
  const pack = first[0] === 0x1f && first[1] === 0x8b ? new PassThrough() : createGzip({ level: 1 });
  await pipeline(Readable.from(whole()), pack, async (compressed: AsyncIterable<Uint8Array>) => {
    for await (const piece of compressed) {
      bytes += piece.length;
      if (bytes > MOST_BYTES) throw new Error('The list has no end');
      pieces.push(piece);
    }
  });
  return { pieces, contentType, isWhole: received > 0 && received === length };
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
