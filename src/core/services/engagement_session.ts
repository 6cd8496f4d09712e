import type { Platform } from '#platform/platform.ts';
import { ignoreExpectedFailure } from './failure.ts';

const LAST_AT = 'engagement_last_session_at';
const COUNT = 'engagement_session_count';
const FIRST_LAUNCH = 'engagement_first_launch_date';
const BETWEEN_SESSIONS_MS = 30 * 60_000;

/**
 * Counts how often the application is used, for what is asked only of those who know it. To be called at the start and
 * at each return; whoever comes back soon is still in the same session.
 */
export function recordEngagementSession(preferences: Platform['preferences'], now = Date.now()) {
  const last = preferences.getInteger(LAST_AT);
  // A clock that was set back must not stop the count.
  if (last !== undefined && last <= now && now - last < BETWEEN_SESSIONS_MS) return;
  const writes = [
    preferences.set(LAST_AT, now),
    preferences.set(COUNT, (preferences.getInteger(COUNT) ?? 0) + 1),
  ];
  if (preferences.getInteger(FIRST_LAUNCH) === undefined) writes.push(preferences.set(FIRST_LAUNCH, now));
  void Promise.all(writes).catch(ignoreExpectedFailure);
}
