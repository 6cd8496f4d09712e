import { askWhole } from '#core/net/whole_answer.ts';
import { isObject, objectsOf, type Row } from '#core/read_values.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { HttpRequest } from '#platform/contract.ts';
import { readPortalAnswer } from '#text/provider_answer.ts';
import { groupRows } from '../catalogue/group_rows.ts';

import { channelCommandOf, channelRowOf, guideRowOf, numberOfId, readPortalList } from './portal_rows.ts';
import { describeReply, type PortalEndpoint } from './portal_session.ts';

/** Fetches all channels in one request. Yields the channels, and then the play command of each stream. */
export async function* fetchPortalChannels(
  { question, endpoint }: { question: HttpRequest; endpoint: PortalEndpoint },
  { http, signal }: JobTools,
) {
  const whole = await askWhole(http, question, { signal });
  const answer = readPortalAnswer(whole);
  const rows = answer.kind === 'ok' ? (readPortalList(answer.js)?.rows ?? null) : null;
  if (rows) {
    yield groupRows(
      'channel',
      rows.map((row) => channelRowOf(row, endpoint)),
    );
    yield rows.map(channelCommandOf);
  }
  return { ...describeReply(answer, whole), isList: rows !== null };
}

/** Fetches the programmes of all channels in one request. Yields a channel's id with its rows. */
export async function* fetchPortalGuide(question: HttpRequest, { http, signal }: JobTools) {
  const whole = await askWhole(http, question, { signal });
  const answer = readPortalAnswer(whole);
  const data = answer.kind === 'ok' && isObject(answer.js) ? answer.js.data : null;
  yield Object.entries(isObject(data) ? data : {}).map(([id, rows]): [channel: number, rows: Row[]] => [
    numberOfId(id),
    objectsOf(rows).map(guideRowOf),
  ]);
  return describeReply(answer, whole);
}
