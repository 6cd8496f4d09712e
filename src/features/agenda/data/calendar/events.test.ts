import { expect, it } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { groupEventsByDay } from '../../next_up/next_up_list.ts';
import { monthGridDays } from '../days.ts';
import { calendarEventFromJson, calendarEventToJson, readCalendarEvents } from './calendar_event.ts';
import { favouriteTeamResult, isFinished, isLiveNow } from './event_state.ts';
import { joinAppearances } from './star_appearances.ts';

const KICKOFF = '2027-03-05T23:30:00Z';
const event = (more: object) =>
  calendarEventFromJson({ id: 'a', eventType: 'MATCH', eventDate: KICKOFF, ...more })!;

it('reads both spellings, leaves out what is unreadable, and reads back what it wrote', () => {
  const events = readCalendarEvents([
    { id: 'x', eventDate: 'soon' },
    null,
    {
      id: 7,
      event_type: 'match',
      event_date: KICKOFF,
      iptv_channel: 'Arena 1',
      tmdb_id: '12',
      availability: { status: 'MATCHED', source: 'Home', streamId: '5' },
      favorite_team: { team_name: 'Alder' },
      metadata: { homeScore: 0, favoritePlayers: [{ playerName: 'Io' }] },
    },
  ]);
  expect(events).toMatchObject([
    {
      id: '7',
      eventType: 'match',
      iptvChannels: ['Arena 1'],
      tmdbId: 12,
      streamId: 5,
      favoriteTeamName: 'Alder',
      notifyBefore: 60,
    },
  ]);
  expect(readCalendarEvents(JSON.parse(JSON.stringify(events.map(calendarEventToJson))))).toEqual(events);
});

it('joins the favourite stars of one title, and leaves other events as they are', () => {
  const appearance = (id: string, starName: string, tmdbId = '12') =>
    event({
      id,
      tmdbId,
      eventType: 'STAR_APPEARANCE',
      metadata: { starName, actorTmdbId: '3', contentType: 'movie' },
    });
  const events = [
    appearance('a', 'Ada'),
    event({ id: 'm' }),
    appearance('b', 'Bo'),
    appearance('c', 'Bo', '13'),
  ];
  const joined = joinAppearances(events);
  expect(joined.map(({ id, starNames }) => [id, ...starNames])).toEqual([
    ['a', 'Ada', 'Bo'],
    ['m'],
    ['c', 'Bo'],
  ]);
  // It leads to the title instead of one of them.
  expect(joined.map(({ metadata }) => metadata.actorTmdbId)).toEqual([null, null, '3']);
});

it.each([
  ['HT', 3.99, true, false],
  ['HT', 4, false, true],
  ['FT', 1, false, true],
  [null, 1, false, false],
])('status %s, %s hours after kick-off', (matchStatus, hours, live, finished) => {
  const [match, now] = [event({ metadata: { matchStatus } }), Date.parse(KICKOFF) + hours * HOUR_MS];
  expect([isLiveNow(match, now), isFinished(match, now)]).toEqual([live, finished]);
});

it.each([
  ['Home', 2, 'win'],
  ['Away', 2, 'loss'],
  ['Away', 1, 'draw'],
  ['Other', 2, null],
])('result for %s at %i - 1', (teamName, homeScore, result) => {
  const metadata = { homeTeam: 'Home', awayTeam: 'Away', homeScore, awayScore: 1 };
  expect(favouriteTeamResult(event({ metadata, favoriteTeam: { teamName } }))).toBe(result);
});

it("files releases as dated and matches by the calendar's clock, recommendations last", () => {
  const days = groupEventsByDay(
    [
      event({
        id: 'tip',
        eventType: 'MOVIE_RELEASE',
        eventDate: '2027-03-06T00:00:00Z',
        metadata: { source: 'recommendation' },
      }),
      event({ id: 'film', eventType: 'MOVIE_RELEASE' }),
      event({ id: 'late', eventDate: '2027-03-06T20:00:00Z' }),
      event({ id: 'night' }),
    ],
    { timezone: null, utcOffsetMinutes: 60 },
  );
  expect([...days].map(([day, events]) => [new Date(day).getDate(), events.map(({ id }) => id)])).toEqual([
    [6, ['night', 'late', 'tip']],
    [5, ['film']],
  ]);
});

it.each([
  [2027, 1, 28, 1],
  [2025, 2, 42, 24],
])('covers month %i/%i with %i days from Monday the %i', (year, month, count, first) => {
  const days = monthGridDays(new Date(year, month).getTime());
  expect([days.length, new Date(days[0]!).getDate()]).toEqual([count, first]);
});
