import { inflatedIfGzip } from '#core/net/inflated.ts';
import { headerOf } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { readStart } from '#text/answer_start.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import { isRefusal } from '#text/provider_agents.ts';
import { normalizeUrl } from '../normalize_url.ts';

export interface M3uDownloadRequest {
  address: string;
  file: FilePath;
  /** A larger playlist is refused with "too_large". */
  mostBytes: number;
  /** Whether it has to be another one than the last. */
  isNew?: boolean | undefined;
}

/** Known once the download has ended. */
export interface Arrival {
  /** All the bytes have come that the server had announced, so the list is whole however it ends. */
  isWhole: boolean;
}

/**
 * Yields the playlist as it downloads and saves it to a file. The copy is only needed until the catalogue is
 * made, so nobody waits until the disk has it.
 */
export async function* m3uDownload(
  { address, file, mostBytes, isNew }: M3uDownloadRequest,
  { http, files, signal }: JobTools,
  encoding: ListEncoding,
  arrival: Arrival,
) {
  const question = { address: normalizeUrl(address), list: isNew ? 'new' : 'shared' } as const;
  const { status, headers, body: answer } = await http.request(question, signal);
  let received = 0;
  const onBytes = (length: number) => {
    received += length;
  };
  const { isPage, body, end } = await readStart(unpacked(answer, onBytes));
  const announced = Number(headerOf(headers, 'content-length'));
  const failure = failureOf(status, isPage) ?? (announced > mostBytes ? tooLarge() : null);
  if (failure) {
    await end();
    throw failure;
  }
  encoding.contentType = headerOf(headers, 'content-type') ?? '';
  let written = Promise.resolve();
  try {
    let bytes = 0;
    for await (const piece of body) {
      bytes += piece.length;
      if (bytes > mostBytes) throw tooLarge();
      await written;
      // The caller reads the piece meanwhile.
      written = files.write(file, piece, { append: true });
      written.catch(() => {}); // the next piece or the end reports it
      yield piece;
    }
    // A body that was packed on its way has another length.
    arrival.isWhole = received > 0 && received === announced;
    await written;
  } finally {
    // It would otherwise recreate the file that the caller deletes.
    await Promise.allSettled([written]);
  }
}

function failureOf(status: number, isPage: boolean) {
  if (status === 401 || isRefusal(status)) return new Failure('denied', `status ${status}`);
  if (status !== 200) return new Failure('unavailable', `status ${status}`);
  return isPage ? new Failure('format', 'no playlist') : null;
}

async function* unpacked(body: ReadableStream<Uint8Array>, onBytes: (length: number) => void) {
  try {
    yield* piecesOf(await inflatedIfGzip(body, onBytes));
  } catch (error) {
    throw error instanceof Failure ? error : new Failure('reset', 'the packed playlist breaks off');
  }
}

const tooLarge = () => new Failure('too-large');
