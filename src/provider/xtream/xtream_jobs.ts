import { headerOf } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { FilePath, HttpRequest } from '#platform/contract.ts';
import { NoRows, readProviderAnswer, readProviderRows } from '#text/provider_answer.ts';
import { type GroupingOptions, RowGrouping } from '../catalogue/group_rows.ts';
import { sendItems } from '../catalogue/send_items.ts';
import { AnswerChecksum } from './answer_checksum.ts';
import { partsOf } from './long_answer.ts';

export interface XtreamListRequest extends GroupingOptions {
  question: HttpRequest;
  kind: CatalogueKind;
  /** Where the items are to be stored, too. */
  path?: FilePath | null;
  /** A longer list is refused as "too-large". */
  mostBytes: number;
  sum?: ListSum | null;
}

/** What makes the checksum of a list. */
export interface ListSum {
  /** What else makes another list of the same bytes. */
  readonly mark: string;
  /** That of the list that is shown, if it would do. */
  readonly known: string | null;
}

/**
 * Fetches a list of a server and makes items of it while it arrives. If its checksum may be a known one, it is read only
 * after that has turned out to be another.
 */
export async function* fetchXtreamList(
  { question, kind, path = null, mostBytes, sum = null, ...options }: XtreamListRequest,
  { http, files, signal }: JobTools,
) {
  const { status, headers, body } = await http.request({ ...question, maxBytes: mostBytes + 1 }, signal);
  if (status !== 200) await body.cancel();
  const summing = sum && new AnswerChecksum(`${sum.mark} ${kind} ${JSON.stringify(options)}`);
  let bytes = 0;
  async function* counted() {
    for await (const piece of piecesOf(body)) {
      bytes += piece.length;
      await summing?.add(piece);
      yield piece;
    }
  }
  let checksum: string | null = null;
  let arriving: AsyncIterable<Uint8Array> = counted();
  if (sum?.known && status === 200) {
    const pieces: Uint8Array[] = [];
    for await (const piece of arriving) pieces.push(piece);
    checksum = await summing!.text();
    if (checksum === sum.known)
      return { status, bytes, kind: 'ok' as const, storedAt: null, checksum, isUnchanged: true };
    arriving = eachOf(pieces);
  }
  const answer = { status, contentType: headerOf(headers, 'content-type'), body: arriving };
  const grouping = new RowGrouping(kind, options);
  const slices = new TimeSlices();
  try {
    for await (const rows of readProviderRows(answer)) {
      grouping.add(rows);
      // The next piece is only requested between two tasks.
      await slices.rest();
    }
  } catch (error) {
    if (!(error instanceof NoRows)) throw error;
    const reason = bytes > mostBytes ? ({ kind: 'too-large' } as const) : error.answer;
    return { status, bytes, ...reason, storedAt: null, checksum: null, isUnchanged: false };
  }
  checksum ??= (await summing?.text()) ?? null;
  const storedAt = yield* sendItems(kind, grouping.items(), path, { files, signal });
  return { status, bytes, kind: 'ok' as const, storedAt, checksum, isUnchanged: false };
}

/** Lets go of each piece once it has been read. */
async function* eachOf(pieces: Uint8Array[]) {
  for (let piece = pieces.shift(); piece; piece = pieces.shift()) yield piece;
}

/** Parses a response that would block the page for too long. */
export async function* decodeLongAnswer(question: { bytes: Uint8Array; contentType: string | undefined }) {
  const answer = readProviderAnswer({ status: 200, ...question });
  if (answer.kind !== 'ok') return answer;
  yield [...partsOf(answer.value)];
  return { kind: answer.kind };
}
