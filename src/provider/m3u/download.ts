import { inflatedIfGzip } from '#core/net/inflated.ts';
import { headerOf } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { readStart } from '#text/answer_start.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import { isRefusal, KnownPlayers } from '#text/provider_agents.ts';
import { normalizeUrl } from '../normalize_url.ts';

/** The message of the failure when the provider answers that it is asked too much. */
export const OVERASKED = 'status 429';

export interface M3uDownloadRequest {
  address: string;
  file: FilePath;
  /** A larger playlist is refused with "too_large". */
  mostBytes: number;
  /** As whom the provider has answered before. */
  userAgent?: string | undefined;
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
  { address, file, mostBytes, userAgent }: M3uDownloadRequest,
  { http, files, signal }: JobTools,
  encoding: ListEncoding,
  arrival: Arrival,
) {
  const players = new KnownPlayers();
  let received = 0;
  if (userAgent) players.remember(normalizeUrl(address), userAgent);
  const { status, headers, body, isPage, end } = await players.ask(
    normalizeUrl(address),
    async (userAgent) => {
      const headers: [string, string][] = [['User-Agent', userAgent]];
      const { body, ...answer } = await http.request({ address: normalizeUrl(address), headers }, signal);
      received = 0;
      const onBytes = (length: number) => {
        received += length;
      };
      const start = await readStart(unpacked(body, onBytes));
      if (answer.status !== 200 || start.isPage) await start.end();
      return { ...answer, ...start };
    },
  );
  if (status === 401 || isRefusal(status)) throw new Failure('denied', `status ${status}`);
  if (status !== 200) throw new Failure('unavailable', `status ${status}`);
  if (isPage) throw new Failure('format', 'no playlist');
  encoding.contentType = headerOf(headers, 'content-type') ?? '';
  const announced = Number(headerOf(headers, 'content-length'));
  if (announced > mostBytes) {
    await end();
    throw tooLarge();
  }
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

async function* unpacked(body: ReadableStream<Uint8Array>, onBytes: (length: number) => void) {
  try {
    yield* piecesOf(await inflatedIfGzip(body, onBytes));
  } catch (error) {
    throw error instanceof Failure ? error : new Failure('reset', 'the packed playlist breaks off');
  }
}

const tooLarge = () => new Failure('too-large');
