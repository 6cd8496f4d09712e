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

/** Yields the playlist as it downloads and saves it to a file, which appears only when it is complete. */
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
  const copy = (await files.create(file)).getWriter();
  try {
    let bytes = 0;
    for await (const piece of piecesOf(body)) {
      bytes += piece.length;
      if (bytes > mostBytes) throw tooLarge();
      const written = copy.write(piece);
      written.catch(() => {}); // not awaited when the reader stops
      // The playlist is read while its copy is written.
      yield piece;
      await written;
    }
    await copy.close();
  } finally {
    await copy.abort();
  }
}

const tooLarge = () => new Failure('too-large');
