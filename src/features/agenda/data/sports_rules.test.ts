/*
 * Checks the rules of the agenda from backend rows to what the screens show: reading, grouping by
 * day, presentation and the matching of broadcasters to playlist channels. Most cases build raw
 * rows and send them through the real parsers, so a change in read_records.ts can fail tests of
 * grouping or matching as well. The current time, the viewer's country and the channel index are
 * passed in as arguments, which keeps the cases independent of the day on which they run.
 */
import { describe, expect, it } from 'vitest';
import { deviceCountryCode } from '#core/viewer_place.ts';
import { buildChannelNameIndex } from '#text/channels/channel_index.ts';
import { effectiveMatchEvent } from '../match/match_presentation.ts';
import {
  agendaFilterOptions,
  agendaListItems,
  groupAgendaSections,
  watchLines,
} from '../tab/agenda_sections.ts';
import { defaultAgendaSelection, groupAgendaDays, monthDots } from '../tab/touch/wide_agenda.ts';
import { calendarEventFromJson } from './calendar/calendar_event.ts';
import { matchOfCalendar } from './calendar/calendar_match.ts';
import { applyPlaylistAvailability, type CalendarAgendaItem } from './calendar_agenda_item.ts';
import { canWatchNow, whereToWatch, withWatch } from './channels/where_to_watch.ts';
import { agendaBucketKey, isDaytime } from './days.ts';
import { followedReason, liveBadgeStateOf, matchTitle } from './event_presentation.ts';
import { nextMatchForFollow } from './next_match.ts';
import {
  parseAgenda,
  parseAgendaEntry,
  parseBroadcast,
  parseFollowEntity,
  parseMatchDetail,
  parseSportsEvent,
} from './read_records.ts';
import type { AgendaEntry } from './records.ts';
import { shortTeamName } from './sports_names.ts';

/** A local time in March 2027, whose first day is a Monday. */
const march = (day: number, hour = 0, minute = 0) => new Date(2027, 2, day, hour, minute).getTime();
/**
 * The row may replace the default id. The assertion holds as long as the id is not blank, since
 * that is all the parser requires.
 */
const event = (row: object) => parseSportsEvent({ id: 'e', ...row })!;
/**
 * The local time travels as an ISO text, as the parser expects, and comes back as the same instant
 * in any time zone.
 */
const entry = (id: string, time: number, row: object = {}) =>
  parseAgendaEntry({ id, startsAt: new Date(time).toISOString(), ...row })!;
/**
 * Adds the answer on where to watch, for a viewer in France and without a channel index.
 */
const matched = (given: AgendaEntry) => ({ ...given, event: withWatch(given.event, null, 'FR') });
/**
 * The cast lets a case give only the fields that matter to it.
 */
const film = (change: Partial<CalendarAgendaItem>) =>
  ({
    id: 'f',
    kind: 'movie',
    date: march(20),
    available: false,
    isNew: false,
    ...change,
  }) as CalendarAgendaItem;

describe('reading', () => {
  it('drops what cannot be read and keeps the rest', () => {
    // The blank id, the null and the 7 are dropped, which leaves the first bucket empty. In the
    // remaining row the number 42 becomes a text, the text "67" a number, the title comes from the
    // teams, and the loose candidates end up in a broadcast.
    const { entries } = parseAgenda({
      buckets: [
        { key: 'today', events: [{ id: ' ' }, null] },
        {
          key: 'later',
          events: [7, { id: 42, minute: '67', teams: { home: 'Lyon', away: 'Nice' }, candidates: ['A'] }],
        },
      ],
    });
    expect(entries).toMatchObject([
      { event: { id: '42', title: 'Lyon - Nice', minute: 67, broadcast: { candidates: [{ name: 'A' }] } } },
    ]);
    expect(
      parseMatchDetail({
        id: 1,
        form: { home: ['w', ' D ', 'x', 'L', 'W', 'W', 'D'] },
        score: { home: 2, away: '1' },
      }),
    ).toMatchObject({
      homeForm: ['W', 'D', 'L', 'W', 'W'],
      score: { home: 2, away: 1 },
    });
  });

  // A missing setting and an explicit null must stay apart: the first gives the default of 15
  // minutes, the second turns the alert off.
  it.each([
    [{}, 15],
    [{ alertBefore: null }, null],
    [{ alertBefore: '30' }, 30],
  ])('reads the alert of %o as %s', (settings, minutes) => {
    expect(parseFollowEntity({ id: 'f', name: 'A', settings })?.settings.alertBefore).toBe(minutes);
  });

  // A region that names a country decides. "en" has no region and "es-419" has one that is no
  // country, so the language decides; "is" ends at France.
  it.each([
    ['pt-BR', 'BR'],
    ['en', 'GB'],
    ['es-419', 'ES'],
    ['is', 'FR'],
  ])('places the locale %s in %s', (locale, country) => {
    expect(deviceCountryCode(locale)).toBe(country);
  });
});

describe('days', () => {
  // Each row holds the event's time, the current time and the expected key. A night belongs to the
  // evening before it: at 20:00 on the 3rd, 02:00 on the 4th is "tonight", but at 03:00 on the 3rd
  // it is "tomorrow", because the earlier night is still running. The 6th is a Saturday, so the
  // 8th already falls in another week and is "later".
  it.each([
    [march(4, 2), march(3, 20), 'tonight'],
    [march(4, 2), march(3, 3), 'tomorrow'],
    [march(3, 4), march(3, 3), 'tonight'],
    [march(3, 17, 59), march(3, 9), 'today'],
    [march(3, 18), march(3, 9), 'tonight'],
    [march(3, 18), march(3, 3), 'today'],
    [march(2, 22), march(3, 3), 'tonight'],
    [march(2, 21), march(3, 9), 'today'],
    [march(5, 12), march(3, 9), 'this_week'],
    [march(7, 12), march(3, 9), 'this_weekend'],
    [march(8, 12), march(6, 9), 'later'],
    // Clocks change on these two Sundays in America and in Europe.
    [march(15, 12), march(14, 9), 'tomorrow'],
    [march(29, 12), march(28, 9), 'tomorrow'],
  ])('case %#', (time, now, key) => {
    expect(agendaBucketKey(time, now)).toBe(key);
  });

  it('speaks of tonight from the late afternoon until the morning', () => {
    // Daytime starts at 5 and is over by 17, whereas the cases above still put a match at 17:59
    // under "today" and one at 18:00 under "tonight".
    expect([4, 5, 16, 17].map((hour) => isDaytime(march(3, hour)))).toEqual([false, true, true, false]);
  });

  // Two entries share the id "next", on the 3rd and on the 9th. The sections expected below show
  // only the one of the 3rd. The last entry has no sport, which accounts for "other" among the
  // filter options.
  const entries = [
    entry('over', march(3, 8), { status: 'finished', sport: 'tennis' }),
    entry('next', march(3, 15), { sport: 'football' }),
    entry('live', march(3, 16), { status: 'live', sport: 'football' }),
    entry('night', march(4, 2), { sport: 'football' }),
    entry('next', march(9)),
  ].map(matched);

  it("groups by the device's clock, live first and finished last", () => {
    // Day -8 of March is 20 February. Of the three films only the reminder is expected in the
    // sections, under today although its date has passed; the plain old film and the
    // recommendation stay out.
    const titles = [
      film({ date: march(-8) }),
      film({ id: 'r', date: march(-8), reminder: true }),
      film({ id: 's', recommendation: true }),
    ];
    const sections = groupAgendaSections(entries, march(3, 14), titles);
    // The live match starts at 16:00 and still comes before the one at 15:00, while the finished
    // one goes last despite its start at 8:00.
    expect(sections.map(({ key, items }) => [key, ...items.map((item) => item.key)])).toEqual([
      ['today', 'live', 'vod:r', 'next', 'over'],
      ['tonight', 'night'],
    ]);
    const atNight = groupAgendaSections(entries, march(4, 1), []);
    // At 01:00 the running night comes first, ahead of today.
    expect(atNight.map(({ key }) => key)).toEqual(['tonight', 'today']);
    expect([...watchLines(sections).keys()]).toEqual(['live']);
    expect(agendaFilterOptions(entries, titles)).toEqual(['football', 'tennis', 'other', 'movies']);
    // These two entries are both football, and a single sport leaves nothing to filter by.
    expect(agendaFilterOptions(entries.slice(1, 3), [])).toEqual([]);
  });

  it('counts a night match to the day before in the wide layout', () => {
    const items = agendaListItems(entries, [film({ date: march(3, 12) }), film({ id: 's', kind: 'star' })]);
    // The match at 02:00 on the 4th is listed as a night item of the 3rd. The week shown ends on
    // Sunday the 7th.
    expect(groupAgendaDays(items, march(7), 'week', march(3, 14))).toMatchObject([
      { date: march(3), nightItems: [{ key: 'night' }] },
    ]);
    // Only the 3rd gets dots: neither the "star" item of the 20th nor the second "next" of the 9th
    // adds any.
    expect([...monthDots(items, march(3, 14))]).toEqual([[march(3), ['sport', 'movie']]]);
    // During that night it is one of today's.
    expect(groupAgendaDays(items, march(4), 'day', march(4, 1))).toMatchObject([
      { date: march(4), dayItems: [{ key: 'night' }], nightItems: [] },
    ]);
    expect(defaultAgendaSelection(items, march(3, 14))?.key).toBe('live');
  });

  // The current time is 20:00 on the 10th, and the film is due on the 20th unless a case changes
  // that. A recent addition moves it to noon of the day it was added, and an addition on the 1st
  // removes it. A reminder survives that and moves to noon today, as does a film without a known
  // date of addition. A film already released keeps its own date.
  it.each([
    ['added three days ago', {}, march(7, 23), [{ available: true, isNew: true, date: march(7, 12) }]],
    ['added long ago', {}, march(1), []],
    [
      'added long ago, as a reminder',
      { reminder: true },
      march(1),
      [{ available: true, isNew: false, date: march(10, 12) }],
    ],
    ['without a date', {}, null, [{ available: true, date: march(10, 12) }]],
    ['already released', { date: march(9) }, null, [{ available: true, date: march(9) }]],
  ])('places a film that the playlist has, %s', (_, change, addedAt, expected) => {
    expect(applyPlaylistAvailability([film(change)], () => ({ addedAt }), march(10, 20))).toMatchObject(
      expected,
    );
  });
});

describe('presentation', () => {
  // The replay stands first, so expecting "Live" proves that a replay is passed over and not just
  // that the first channel is taken.
  const channels = [
    { streamId: 1, name: 'Replay', replay: true },
    { streamId: 2, name: 'Live' },
  ];

  // The status outweighs the channels: the same two give "inPlaylist" when confirmed or likely,
  // "probable" when still to confirm, and "missing" when the backend reports them unavailable.
  // With no index to search, a candidate is offered by name only.
  it.each([
    [{ broadcast: { status: 'confirmed', channels } }, { kind: 'inPlaylist', channel: { name: 'Live' } }],
    [
      { broadcast: { status: 'likely' }, channels },
      { kind: 'inPlaylist', channel: { name: 'Live' } },
    ],
    [{ broadcast: { status: 'to_confirm', channels } }, { kind: 'probable', name: 'Live' }],
    [
      { broadcast: { status: 'unavailable_in_playlist' }, channels },
      { kind: 'missing', name: null },
    ],
    [{ candidates: ['A'] }, { kind: 'probable', name: 'A', channels: [] }],
    [{}, { kind: 'unannounced' }],
  ])('offers for %o', (row, answer) => {
    expect(whereToWatch(event(row), null, 'FR')).toMatchObject(answer);
  });

  // The limit is 15 minutes before the start, inclusive. A live status lifts it even three hours
  // ahead, and an event that is finished or has no channels cannot be watched. Minutes beyond the
  // hour roll over, so -150 means 9:30.
  it.each([
    [16, {}, false],
    [15, {}, true],
    [180, { status: 'live' }, true],
    [-150, { status: 'finished' }, false],
    [0, { channels: [] }, false],
  ])('starting in %i minutes, with %o, can be watched now: %s', (minutes, row, can) => {
    const { event } = entry('e', march(3, 12, minutes), { channels, ...row });
    expect(canWatchNow(withWatch(event, null, 'FR'), march(3, 12))).toBe(can);
  });

  it('shortens the names of teams only', () => {
    // The hyphen vanishes in the key, which finds PSG. "F.C." counts as a club word once its dots
    // are gone.
    expect(
      matchTitle(event({ teams: { home: 'Paris Saint-Germain', away: 'AS Monaco F.C.' } }), '2 – 1'),
    ).toBe('PSG 2 – 1 Monaco');
    // Removing the only word would leave an empty name, so "FC" stays whole.
    expect([shortTeamName('FC'), shortTeamName('US Open', 'competition')]).toEqual(['FC', 'US Open']);
  });

  // Up to 180 minutes ahead, inclusive, a start is "soon". In the last case the end at 11:00 has
  // passed by noon, which makes the event "finished" although its status still reads as scheduled.
  it.each([
    [180, {}, 'soon'],
    [181, {}, 'scheduled'],
    [181, { status: 'tonight' }, 'tonight'],
    [-120, { endsAt: new Date(march(3, 11)).toISOString() }, 'finished'],
  ])('badges a start in %i minutes with %o as %s', (minutes, row, kind) => {
    expect(liveBadgeStateOf(entry('e', march(3, 12, minutes), row).event, march(3, 12)).kind).toBe(kind);
  });

  it('compares names by whole words and within one sport', () => {
    const pacers = {
      sport: 'basketball',
      teams: { home: 'Indiana Pacers', away: 'Toulouse' },
      competitionLabel: 'Coastal Hoops',
    };
    // "Pacers" is part of the home team's name and "Coastal Hoops" is the competition, so neither
    // tells the viewer anything new. "India" is no whole word of "Indiana Pacers" and remains as
    // the reason.
    const followedBy = ['Pacers', 'Coastal Hoops', 'India'].map((name) => ({ name }));
    expect(followedReason(entry('e', 0, { ...pacers, followedBy }))).toBe('India');
    const agenda = { entries: [entry('b', 9, pacers), entry('a', 5, pacers)], suggestions: [] };
    const next = (name: string, sport: string) =>
      nextMatchForFollow(agenda, parseFollowEntity({ id: 'f', name, sport })!)?.event.id;
    // Entry "a" starts at 5 ms and "b" at 9 ms, so "a" is next although it is listed second. The
    // same name in rugby finds nothing. The Arabic name keeps its letters in its key and equals
    // neither team.
    expect([next('Toulouse', 'basketball'), next('Toulouse', 'rugby'), next('الأهلي', 'basketball')]).toEqual(
      ['a', undefined, undefined],
    );
  });
});

describe('channel matching', () => {
  // The position in this list becomes the stream id, so the expected ids below run from 0 for
  // "beIN Sports 1" to 6 for "M6". Reordering the names would change them all.
  const names = [
    'FR: beIN Sports 1',
    'FR: beIN Sports 2',
    'FR: beIN Sports 3',
    'ES: DAZN 1',
    'FR: Canal+ HD',
    'FR: TF1 +1',
    'FR: M6',
  ];
  const index = buildChannelNameIndex(
    names.map((name, streamId) => ({ streamId, name, group: null, epgId: null, alternativeNames: [] })),
  );
  const match = (...candidates: unknown[]) => whereToWatch(event({ candidates }), index, 'FR');

  // A name without a number stands for all numbered channels, but "beIN Sports 4" must not settle
  // for another number, nor "TF1" for "TF1 +1". A candidate's country excludes channels of other
  // countries. The viewer's French channel goes before the Spanish one, and in the last case the
  // candidate with a confidence goes first, while the third beIN channel is left out.
  it.each([
    [[{ name: 'beIN Sports', country: 'France' }], [0, 1, 2]],
    [[{ name: 'beIN Sports 4', country: 'FR' }, 'TF1'], []],
    [[{ name: 'Canal+', country: 'ES' }], []],
    [
      ['DAZN 1', 'Canal+'],
      [4, 3],
    ],
    [
      [{ name: 'beIN Sports', country: 'FR' }, 'M6', { name: 'Canal+', confidence: 1.2 }],
      [4, 6, 0, 1],
    ],
  ])('finds %j', (candidates, streamIds) => {
    expect(match(...candidates).channels.map(({ streamId }) => streamId)).toEqual(streamIds);
  });

  it('always offers the channel that the backend has found, beside those that the calendar names', () => {
    const names = ['beIN Sports 1', 'beIN Sports 2', 'beIN Sports 3', 'M6'];
    const calendarEvent = calendarEventFromJson({
      id: 'm',
      eventDate: '2027-03-05T20:00:00Z',
      iptvChannels: names,
    })!;
    const { channels } = whereToWatch(matchOfCalendar(calendarEvent, 'ES: DAZN 1', 0), index, 'FR');
    // Stream 3 comes from the backend's own find. It is kept as a fifth channel behind the four
    // named by the calendar, although it is Spanish and the viewer is in France.
    expect(channels.map(({ streamId }) => streamId)).toEqual([0, 1, 2, 6, 3]);
  });

  it("names the broadcaster of the viewer's country when none is in the playlist", () => {
    // The country is compared without regard to case: "fr" matches the viewer's "FR", so RMC is
    // named although Sky comes first.
    expect(match({ name: 'Sky', country: 'GB' }, { name: 'RMC', country: 'fr' })).toMatchObject({
      kind: 'missing',
      name: 'RMC',
      isGuess: true,
    });
  });

  it('prefers a channel that the backend has confirmed since to a guess', () => {
    const guessed = withWatch(event({ candidates: ['M6'] }), index, 'FR');
    expect(guessed.watch).toMatchObject({ isGuess: true, channels: [{ streamId: 6 }] });
    // The single channel ends up in the broadcast's channels, and the confirmed status then
    // replaces the earlier guess of M6.
    const broadcast = parseBroadcast({ status: 'confirmed', channel: { streamId: 4, name: 'Canal+' } });
    const opened = effectiveMatchEvent(guessed, { fetchedAt: 0, detail: null, broadcast });
    expect(whereToWatch(opened, index, 'FR')).toMatchObject({ isGuess: false, channel: { streamId: 4 } });
  });
});
