import { askWhole } from '#core/net/whole_answer.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { HttpRequest } from '#platform/contract.ts';
import { groupRows } from '../catalogue/group_rows.ts';
import { channelCommandOf, channelRowOf, readPortalList } from './portal_rows.ts';
import { isUnauthorised, type PortalEndpoint, readPortalAnswer } from './portal_session.ts';

/** Fetches all channels in one request. Yields the channels, and then the play command of each stream. */
export async function* fetchPortalChannels(
  { question, endpoint }: { question: HttpRequest; endpoint: PortalEndpoint },
  { http, signal }: JobTools,
) {
  const whole = await askWhole(http, question, { signal });
  const answer = readPortalAnswer(whole);
  const rows = answer && (readPortalList(answer.js)?.rows ?? null);
  if (rows) {
    yield groupRows(
      'channels',
      rows.map((row) => channelRowOf(row, endpoint)),
    );
    yield rows.map(channelCommandOf);
  }
  return { isUnauthorised: isUnauthorised(whole), isFalse: answer?.js === false, isList: rows !== null };
}
