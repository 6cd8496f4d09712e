import { HOUR_MS } from '#core/days.ts';
import type { TitleKind } from '#core/titles.ts';
import type { CalendarEvent } from './calendar_event.ts';

/** A match whose end was never reported counts as finished this long after kick-off. */
const LONGEST_MATCH_MS = 4 * HOUR_MS;
const LIVE_STATUSES = new Set(['1H', '2H', 'HT', 'ET', 'P', 'BT', 'LIVE']);

export const isLiveNow = ({ metadata, eventDate }: CalendarEvent, now = Date.now()) =>
  LIVE_STATUSES.has(metadata.matchStatus ?? '') && now - eventDate < LONGEST_MATCH_MS;

export const isFinished = ({ metadata, eventDate }: CalendarEvent, now = Date.now()) =>
  metadata.matchStatus === 'FT' || now - eventDate >= LONGEST_MATCH_MS;

export const hasStarted = ({ eventDate }: CalendarEvent, now = Date.now()) => eventDate < now;

/** Also true between kick-off and the first status that the backend reports. */
export const isRunning = (event: CalendarEvent, now = Date.now()) =>
  isLiveNow(event, now) || (event.eventType === 'match' && hasStarted(event, now) && !isFinished(event, now));

/** Films, episodes and the titles of favourite actors. */
export const isRelease = ({ eventType }: CalendarEvent) => eventType !== 'match' && eventType !== 'custom';

/** Of a release, whether it is a film. */
export const titleKindOfEvent = ({ eventType, metadata }: CalendarEvent): TitleKind =>
  eventType === 'movieRelease' || (eventType === 'starAppearance' && metadata.contentType === 'movie')
    ? 'movie'
    : 'series';

export const isEventMatched = (event: CalendarEvent) =>
  event.matchingStatus === 'MATCHED' || event.isAvailableInPlaylist;

export const withoutFinishedMatches = (events: readonly CalendarEvent[], now = Date.now()) =>
  events.filter((event) => event.eventType !== 'match' || !isFinished(event, now));

export const scoreLine = ({ metadata: { homeScore, awayScore } }: CalendarEvent) =>
  homeScore === null || awayScore === null ? null : `${homeScore} - ${awayScore}`;

export function favouriteTeamResult({ metadata, favoriteTeamName }: CalendarEvent) {
  const { homeScore, awayScore, homeTeam, awayTeam } = metadata;
  if (homeScore === null || awayScore === null || favoriteTeamName === null) return null;
  if (favoriteTeamName !== homeTeam && favoriteTeamName !== awayTeam) return null;
  if (homeScore === awayScore) return 'draw';
  return homeScore > awayScore === (favoriteTeamName === homeTeam) ? 'win' : 'loss';
}
