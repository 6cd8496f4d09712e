import { headerOf } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure } from '#platform/contract.ts';
import { normalizeUrl } from '../normalize_url.ts';

export interface M3uDownload {
  contentType?: string | undefined;
  /** The server has announced its length, so the list is whole however it ends. */
  isWhole: boolean;
  pieces: AsyncIterable<Uint8Array>;
}

/** A playlist that is longer than `mostBytes` is refused with "too_large". */
export async function m3uDownload(
  address: string,
  { list, mostBytes }: { list: 'shared' | 'new'; mostBytes: number },
  { http, signal }: JobTools,
): Promise<M3uDownload> {
  const { headers, body } = await http.request({ address: normalizeUrl(address), list }, signal);
  const length = headerOf(headers, 'content-length');
  if (Number(length) > mostBytes) {
    await body.cancel();
    throw new Failure('too-large');
  }
  return {
    contentType: headerOf(headers, 'content-type'),
    isWhole: length !== undefined,
    pieces: limited(piecesOf(body), mostBytes),
  };
}

async function* limited(pieces: AsyncIterable<Uint8Array>, mostBytes: number) {
  let bytes = 0;
  for await (const piece of pieces) {
    bytes += piece.length;
    if (bytes > mostBytes) throw new Failure('too-large');
    yield piece;
  }
}
