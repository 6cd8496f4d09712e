import { askWhole } from '#core/net/whole_answer.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { HttpRequest } from '#platform/contract.ts';
import { groupRows } from '../catalogue/group_rows.ts';
import { channelCommandOf, channelRowOf, readPortalList } from './portal_rows.ts';
import { isUnauthorised, type PortalEndpoint, readPortalAnswer } from './portal_session.ts';

/** All channels of a portal in one answer. Yields the channels, and then how each of their streams is played. */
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
  return { isUnauthorised: isUnauthorised(whole), isList: rows !== null };
}
