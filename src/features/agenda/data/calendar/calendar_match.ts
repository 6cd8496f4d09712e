import type { BroadcastCandidate, LiveScore, SportsEvent } from '../records.ts';
import type { CalendarEvent } from './calendar_event.ts';
import { isFinished, isRunning } from './event_state.ts';

/** A match of the calendar is on the agenda under its id with this prefix. */
const PREFIX = 'cal:';

/** Null for a match that is in no calendar. */
export const calendarIdOf = (eventId: string) =>
  eventId.startsWith(PREFIX) ? eventId.slice(PREFIX.length) : null;

export const agendaIdOf = ({ id }: CalendarEvent) => PREFIX + id;

/**
 * Describes a match of the calendar as the agenda does. `found` is the provider's name for the channel that the backend
 * has found in the playlist. The device looks for the others, too.
 */
export function matchOfCalendar(event: CalendarEvent, found: string | null, now: number): SportsEvent {
  const { metadata, iptvChannels } = event;
  const score: LiveScore = {
    home: metadata.homeScore,
    away: metadata.awayScore,
    minute: null,
    status: metadata.matchStatus,
  };
  const candidates = iptvChannels.map(
    (name): BroadcastCandidate => ({ name, country: null, confidence: null }),
  );
  if (found) candidates.push({ name: found, country: null, confidence: null, isInPlaylist: true });
  return {
    id: agendaIdOf(event),
    sport: null,
    title: event.title,
    home: metadata.homeTeam,
    away: metadata.awayTeam,
    status: isFinished(event, now) ? 'finished' : isRunning(event, now) ? 'live' : 'scheduled',
    startsAt: event.eventDate,
    endsAt: null,
    progress: null,
    minute: null,
    competitionLabel: metadata.league,
    leagueId: null,
    homeBadgeUrl: metadata.homeTeamLogo,
    awayBadgeUrl: metadata.awayTeamLogo,
    competitionLogoUrl: metadata.thumbnail,
    labels: {},
    channels: [],
    broadcast: {
      status: 'unknown',
      channels: [],
      missing: [],
      candidates,
      reason: null,
    },
    liveScore: score,
    scores: score,
  };
}
