import type { TFunction } from 'i18next';
import { formatList } from '#kit/theme/formats.ts';
import { periodText } from '../cards/period_text.ts';
import { type CalendarZone, calendarClock, DEVICE_ZONE } from '../data/calendar/calendar_zone.ts';
import type { TeamCrestCache } from '../data/crests/team_crest_cache.ts';
import { competitionText, firstOfEach, liveMinute, scoreText } from '../data/event_presentation.ts';
import type { Broadcast, SportsEvent } from '../data/records.ts';
import type { LoadedMatch } from './match_detail_cache.ts';
import type { OpenMatch } from './use_match.ts';

/**
 * Adds the channels, or else the broadcasters, that the detail requests have brought.
 * Confirmed channels come first.
 */
export function effectiveMatchEvent(event: SportsEvent, loaded: LoadedMatch | null): SportsEvent {
  const answers = [event.broadcast, loaded?.broadcast, loaded?.detail?.broadcast].filter(
    (answer) => !!answer,
  );
  const certainty = ({ status }: Broadcast) => (status === 'confirmed' ? 0 : 1);
  const [best, ...others] = answers
    .filter(({ channels }) => channels.length > 0)
    .sort((a, b) => certainty(a) - certainty(b));
  if (best) {
    const channels = [best, ...others].flatMap((answer) => answer.channels);
    const status = best.status === 'unavailable' || best.status === 'unknown' ? 'likely' : best.status;
    return {
      ...event,
      broadcast: { ...best, status, channels: firstOfEach(channels, ({ streamId }) => streamId) },
    };
  }
  const named = answers.find(({ candidates }) => candidates.length > 0);
  return named
    ? { ...event, broadcast: { ...(event.broadcast ?? named), candidates: named.candidates } }
    : event;
}

/**
 * For an event of another playlist, whose stream ids mean nothing here. The broadcasters' names still hold.
 */
export const withoutChannels = (event: SportsEvent): SportsEvent => ({
  ...event,
  channels: [],
  broadcast: event.broadcast && { ...event.broadcast, status: 'unknown', channels: [], missing: [] },
});

export type MatchFacts = ReturnType<typeof matchFacts>;

/**
 * What the page of a match shows, from the event, its detail and the calendar together.
 * `zone` is that of its clock.
 */
export function matchFacts(
  t: TFunction,
  crests: Pick<TeamCrestCache, 'competitionLogoUrl'>,
  { event, detail, inCalendar }: Pick<OpenMatch, 'event' | 'detail' | 'inCalendar'>,
  zone: CalendarZone = DEVICE_ZONE,
) {
  const [minute, detailMinute] = [liveMinute(event), detail?.minute ?? null];
  const detailScore = detail && scoreText({ ...event, liveScore: detail.score, scores: detail.score });
  // Both are loaded again while the match runs. The one with the later minute is newer.
  const isDetailNewer = event.status === 'live' && detailMinute !== null && detailMinute > (minute ?? 0);
  const shownMinute = isDetailNewer ? detailMinute : (minute ?? detailMinute);
  const kickoff = detail?.kickoff ?? event.startsAt;
  const { venue = null, city = null } = inCalendar?.metadata ?? {};
  return {
    score: isDetailNewer ? (detailScore ?? scoreText(event)) : (scoreText(event) ?? detailScore),
    minute: shownMinute,
    /** Stands in for the minute, which not every source knows. */
    period: shownMinute === null ? periodText(t, event.liveScore?.status ?? null) : null,
    kickoff,
    /** The day and the hour of the kick-off. */
    clock: kickoff === null ? null : calendarClock(kickoff, zone),
    competition: detail?.competitionName ?? competitionText(t, event),
    competitionLogo:
      event.competitionLogoUrl ?? detail?.competitionLogoUrl ?? crests.competitionLogoUrl(event),
    venue: detail?.venue ?? (venue && formatList(t, [venue, city])),
  };
}
