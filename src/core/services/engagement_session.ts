import type { Platform } from '#platform/platform.ts';
import { isYoungerThan, MINUTE_MS } from '../days.ts';
import { ignoreExpectedFailure } from './failure.ts';

const LAST_AT = 'engagement_last_session_at';
export const SESSION_COUNT_KEY = 'engagement_session_count';
export const FIRST_LAUNCH_KEY = 'engagement_first_launch_date';
const BETWEEN_SESSIONS_MS = 30 * MINUTE_MS;

/**
 * Counts sessions, so that some prompts are shown only to regular users. Call it at start and on each return
 * to the foreground; a quick return continues the same session.
 */
export function recordEngagementSession(preferences: Platform['preferences'], now = Date.now()) {
  const last = preferences.getInteger(LAST_AT);
  if (last !== undefined && isYoungerThan(BETWEEN_SESSIONS_MS, last, now)) return;
  const writes = [
    preferences.set(LAST_AT, now),
    preferences.set(SESSION_COUNT_KEY, (preferences.getInteger(SESSION_COUNT_KEY) ?? 0) + 1),
  ];
  if (preferences.getInteger(FIRST_LAUNCH_KEY) === undefined)
    writes.push(preferences.set(FIRST_LAUNCH_KEY, now));
  void Promise.all(writes).catch(ignoreExpectedFailure);
}
