import { WholeAnswer } from '#core/net/whole_answer.ts';
import { piecesOf } from '#core/pieces_of.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { FilePath, HttpRequest } from '#platform/contract.ts';
import { type GroupingOptions, RowGrouping } from '../catalogue/group_rows.ts';
import { sendItems } from '../catalogue/send_items.ts';
import { partsOf } from './long_answer.ts';
import { readXtreamAnswer, readXtreamList } from './xtream_answer.ts';

export interface XtreamListRequest extends GroupingOptions {
  question: HttpRequest;
  kind: CatalogueKind;
  /** Where the items are to be stored, too. */
  path?: FilePath | null;
  /** A longer list is refused as "too-large". */
  mostBytes: number;
}

/** Fetches a list of a server and makes items of it while it arrives. */
export async function* fetchXtreamList(
  { question, kind, path = null, mostBytes, ...options }: XtreamListRequest,
  { http, files, signal }: JobTools,
) {
  const { body, ...head } = await http.request({ ...question, maxBytes: mostBytes + 1 }, signal);
  let bytes = 0;
  async function* counted() {
    for await (const piece of piecesOf(body)) {
      bytes += piece.length;
      yield piece;
    }
  }
  const grouping = new RowGrouping(kind, options);
  const read = await readXtreamList(head, counted(), (rows) => grouping.add(rows));
  const answer = { status: head.status, bytes, kind: bytes > mostBytes ? ('too-large' as const) : read };
  if (answer.kind !== 'ok') return { ...answer, storedAt: null };
  const storedAt = yield* sendItems(kind, grouping.items(), path, { files, signal });
  return { ...answer, storedAt };
}

/** Parses a response that would block the page for too long. */
export async function* decodeLongAnswer({ bytes }: { bytes: Uint8Array }) {
  const answer = readXtreamAnswer(new WholeAnswer({ status: 200, address: '', headers: [] }, bytes));
  if (answer.kind === 'ok') yield [...partsOf(answer.value)];
  return answer.kind;
}
