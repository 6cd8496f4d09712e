import type { EventChannel, LiveScore, SportsEvent } from '../records.ts';
import type { CalendarEvent } from './calendar_event.ts';
import { isFinished, isRunning } from './event_state.ts';

/** A match of the calendar is on the agenda under its id with this prefix. */
const PREFIX = 'cal:';

/** Null for a match that is in no calendar. */
export const calendarIdOf = (eventId: string) =>
  eventId.startsWith(PREFIX) ? eventId.slice(PREFIX.length) : null;

export const agendaIdOf = ({ id }: CalendarEvent) => PREFIX + id;

/**
 * Describes a match of the calendar as the agenda does. `channel` is the one that the
 * backend found in the playlist.
 */
export function matchOfCalendar(
  event: CalendarEvent,
  channel: Pick<EventChannel, 'name' | 'streamId'> | null,
  now: number,
): SportsEvent {
  const { metadata, iptvChannels } = event;
  const score: LiveScore = {
    home: metadata.homeScore,
    away: metadata.awayScore,
    minute: null,
    status: metadata.matchStatus,
  };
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
    channels: channel ? [{ ...channel, quality: null, probable: true, replay: false }] : [],
    broadcast: {
      status: 'unknown',
      channels: [],
      missing: [],
      candidates: iptvChannels.map((name) => ({ name, country: null, source: null, confidence: null })),
      reason: null,
    },
    liveScore: score,
    scores: score,
  };
}
