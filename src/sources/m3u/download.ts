/*
 * Fetches a playlist over HTTP and streams it into a file, with a limit on its size that is
 * checked twice: against the announced length, then against the bytes that really come.
 */
import { headerOf } from '../../core/net/whole_answer.ts';
import type { JobTools } from '../../core/workers/jobs.ts';
import { Failure, type FilePath } from '../../platform/contract.ts';
import { normalizeUrl } from '../normalize_url.ts';
import { askAsKnownPlayer } from '../provider_agents.ts';

export interface DownloadQuestion {
  address: string;
  file: FilePath;
  /** More is refused with "too_large". */
  mostBytes: number;
}

/** The playlist as a file, which only appears when all of it came. */
export async function m3uDownload(
  { address, file, mostBytes }: DownloadQuestion,
  { http, files, signal }: JobTools,
) {
  const { status, headers, body } = await askAsKnownPlayer(async (userAgent) => {
    const headers: [string, string][] = [['User-Agent', userAgent]];
    const answer = await http.request({ address: normalizeUrl(address), headers }, signal);
    if (answer.status !== 200) await answer.body.cancel();
    return answer;
  });
  if (status !== 200) throw new Failure('unavailable', `status ${status}`);
  // Spares the transfer when the length is announced. A missing one passes, and the count below
  // decides.
  if (Number(headerOf(headers, 'content-length')) > mostBytes) {
    await body.cancel();
    throw tooLarge();
  }
  let bytes = 0;
  const counted = new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, controller) {
      bytes += piece.length;
      // With a limit of 100, pieces of 60 and 50 stop at 110. The throw breaks the pipe, so
      // `pipeTo` rejects and aborts the file.
      if (bytes > mostBytes) throw tooLarge();
      controller.enqueue(piece);
    },
  });
  await body.pipeThrough(counted).pipeTo(await files.create(file), { signal });
}

const tooLarge = () => new Failure('format', 'too_large');
