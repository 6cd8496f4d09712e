import { Failure, type HttpHead, type TransferError, type TransferRequest } from '#platform/contract.ts';
import type { HttpRequests } from '../requests/requests.ts';
import type { PartialFile } from './partial_file.ts';

/**
 * A resumed request starts this far back. The overlap and the length expose another file. The ETag says nothing: many
 * providers have several servers, each with one of its own for the same file.
 */
const OVERLAP_BYTES = 64 * 1024;
/** A download never takes the last of the disk, which the caches and settings need. */
const RESERVED_BYTES = 64 * 2 ** 20;
/** How often the free space is checked, as the length of a file can be unknown or wrong. */
const CHECKED_EVERY_BYTES = 16 * 2 ** 20;
export const SILENCE_MS = 30_000;

export interface Progress {
  receivedBytes: number;
  totalBytes: number | null;
  /** Over the last connection, with what was on the disk already. */
  arrivedBytes: number;
}

/** The transfer cannot succeed as it stands. Network errors are a `Failure` instead. */
export class TransferFailure extends Error {
  constructor(
    readonly reason: TransferError,
    /** Of a refusal. */
    readonly status = 0,
  ) {
    super(reason);
  }
}

/** The bytes on disk do not continue into what the server has now. */
class Mismatch extends Error {}

interface Attempt {
  request: TransferRequest;
  file: PartialFile;
  requests: HttpRequests;
  /** Updated as bytes arrive. */
  progress: Progress;
  signal: AbortSignal;
}

/** Fetches what `file` still lacks and gives it its final name. Never splices two versions. */
export async function fetchRest(attempt: Attempt) {
  const { file, progress } = attempt;
  try {
    await fetchFrom(await file.receivedBytes(), attempt);
  } catch (error) {
    if (!(error instanceof Mismatch)) throw error;
    if (!attempt.request.startsOver) throw new TransferFailure('changed');
    await file.discard();
    await fetchFrom(0, attempt);
  }
  const bytes = await file.receivedBytes();
  if (progress.totalBytes !== null && bytes !== progress.totalBytes) throw new Failure('reset');
  if (!looksBinary(await file.read(0, 512))) throw new TransferFailure('not-video');
  await file.finish();
  progress.totalBytes = bytes;
}

async function fetchFrom(onDisk: number, { request, file, requests, progress, signal }: Attempt) {
  const from = Math.max(0, onDisk - OVERLAP_BYTES);
  const headers: [string, string][] = [
    ['User-Agent', request.userAgent],
    ['Accept-Encoding', 'identity'],
  ];
  if (from > 0) headers.push(['Range', `bytes=${from}-`]);
  const done = new AbortController();
  const abort = () => done.abort();
  signal.throwIfAborted();
  signal.addEventListener('abort', abort);
  progress.arrivedBytes = 0;
  try {
    const limits = { headMs: SILENCE_MS, bodyMs: SILENCE_MS };
    const response = await requests.ask({ address: request.address, headers, ...limits }, done.signal);
    const { status } = response;
    if (status === 416 && from > 0) throw new Mismatch();
    if (status < 200 || status > 299) throw new TransferFailure('refused', status);

    const { start, totalBytes } = describe(response);
    const isResumed = from > 0 && status === 206;
    if (isResumed && start !== from) throw new Mismatch();
    if (!isResumed && start !== 0) throw new TransferFailure('refused');
    const body = isResumed || onDisk === 0 ? response.body : await withoutPages(response.body);
    if (onDisk > 0 && `${totalBytes}` !== (await file.announcedBytes())) throw new Mismatch();
    if (!isResumed) await file.restart(totalBytes);
    Object.assign(progress, { receivedBytes: isResumed ? onDisk : 0, totalBytes });
    if ((totalBytes ?? 0) - progress.receivedBytes + RESERVED_BYTES > (await file.freeBytes()))
      throw new TransferFailure('disk-full');
    if ((totalBytes ?? 0) > request.mostBytes) throw new TransferFailure('too-large');
    const overlap = isResumed ? await file.read(from, onDisk - from) : Buffer.alloc(0);
    const rest = afterOverlap(body, overlap, progress);
    await file.append(withinLimits(rest, file, progress, request.mostBytes));
  } finally {
    signal.removeEventListener('abort', abort);
    abort();
  }
}

function describe({ status, headers }: HttpHead) {
  const header = (name: string) => headers.find(([key]) => key.toLowerCase() === name)?.[1];
  const range = status === 206 ? /bytes (\d+)-\d+\/(\d+)?/i.exec(header('content-range') ?? '') : null;
  const isCompressed = (header('content-encoding') ?? 'identity') !== 'identity';
  const length = Number(status === 206 ? range?.[2] : header('content-length'));
  const totalBytes = Number.isSafeInteger(length) && !isCompressed ? length : null;
  return { start: Number(range?.[1] ?? 0), totalBytes };
}

/** The login page of a network answers in place of any film, and must not replace what has arrived. */
async function withoutPages(body: AsyncGenerator<Uint8Array>) {
  const { value: head } = await body.next();
  if (!head || !looksBinary(head)) throw new TransferFailure('refused');
  return (async function* () {
    yield head;
    yield* body;
  })();
}

/** Checks that the body begins with `overlap`, and passes on what follows. */
async function* afterOverlap(body: AsyncIterable<Uint8Array>, overlap: Buffer, progress: Progress) {
  let expected = overlap;
  for await (const chunk of body) {
    progress.arrivedBytes += chunk.length;
    const shared = Math.min(expected.length, chunk.length);
    if (shared > 0) {
      if (!expected.subarray(0, shared).equals(chunk.subarray(0, shared))) throw new Mismatch();
      expected = expected.subarray(shared);
    }
    progress.receivedBytes += chunk.length - shared;
    if (shared < chunk.length) yield chunk.subarray(shared);
  }
  if (expected.length > 0) throw new Mismatch();
}

async function* withinLimits(
  chunks: AsyncIterable<Uint8Array>,
  file: PartialFile,
  progress: Progress,
  mostBytes: number,
) {
  let uncheckedBytes = 0;
  for await (const chunk of chunks) {
    if (progress.receivedBytes > mostBytes) throw new TransferFailure('too-large');
    uncheckedBytes += chunk.length;
    if (uncheckedBytes >= CHECKED_EVERY_BYTES) {
      uncheckedBytes = 0;
      if ((await file.freeBytes()) < RESERVED_BYTES) throw new TransferFailure('disk-full');
    }
    yield chunk;
  }
}

/** Every video container has control bytes in its header. Web pages, playlists and empty files have none. */
const looksBinary = (head: Uint8Array) => head.some((byte) => byte < 9);
