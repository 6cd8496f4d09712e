import { RowGrouping } from '#provider/catalogue/group_rows.ts';
import { readProviderRows } from '#text/provider_answer.ts';
import { timed } from './report.ts';

const TIMES = 7;
/** As the host sends an answer. */
const PIECE_BYTES = 2 ** 16;

export interface GroupingTimes {
  plainMs: number;
  groupedMs: number;
}

/** The same in Node and in a worker of the browser. */
export async function measureGrouping(list: Uint8Array): Promise<GroupingTimes> {
  const text = new TextDecoder().decode(list);
  return {
    plainMs: await timed(TIMES, () => JSON.parse(text)),
    groupedMs: await timed(TIMES, () => groupFilms(list)),
  };
}

/** As the worker of the application does it. */
async function groupFilms(list: Uint8Array) {
  async function* arrive() {
    for (let at = 0; at < list.length; at += PIECE_BYTES) yield list.subarray(at, at + PIECE_BYTES);
  }
  const grouping = new RowGrouping('movie');
  for await (const rows of readProviderRows({ status: 200, body: arrive() })) grouping.add(rows);
  let films = 0;
  for (const _ of grouping.items()) films++;
  return films;
}
