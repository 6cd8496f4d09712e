import { headerOf } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { askAsKnownPlayer, isRefusal } from '#text/provider_agents.ts';
import { normalizeUrl } from '../normalize_url.ts';

export interface M3uDownloadRequest {
  address: string;
  file: FilePath;
  /** A larger playlist is refused with "too_large". */
  mostBytes: number;
}

/**
 * Yields the playlist as it downloads and saves it to a file. The copy is only needed until the catalogue is made, so
 * nobody waits until the disk has it.
 */
export async function* m3uDownload(
  { address, file, mostBytes }: M3uDownloadRequest,
  { http, files, signal }: JobTools,
) {
  const { status, headers, body } = await askAsKnownPlayer(async (userAgent) => {
    const headers: [string, string][] = [['User-Agent', userAgent]];
    const answer = await http.request({ address: normalizeUrl(address), headers }, signal);
    if (answer.status !== 200) await answer.body.cancel();
    return answer;
  });
  if (status === 401 || isRefusal(status)) throw new Failure('denied', `status ${status}`);
  if (status !== 200) throw new Failure('unavailable', `status ${status}`);
  if (Number(headerOf(headers, 'content-length')) > mostBytes) {
    await body.cancel();
    throw tooLarge();
  }
  let written = Promise.resolve();
  try {
    let bytes = 0;
    for await (const piece of piecesOf(body)) {
      bytes += piece.length;
      if (bytes > mostBytes) throw tooLarge();
      await written;
      // The caller reads the piece meanwhile.
      written = files.write(file, piece, { append: true });
      written.catch(() => {}); // the next piece or the end reports it
      yield piece;
    }
    await written;
  } finally {
    // It would otherwise recreate the file that the caller deletes.
    await Promise.allSettled([written]);
  }
}

const tooLarge = () => new Failure('too-large');
