import { expect, it } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { catchUpEntries, replayDays } from './catch_up.ts';
import {
  airingProgress,
  isAiringAt,
  parseGuideTime,
  programmeAt,
  programmeFromJson,
  readXtreamGuide,
} from './programme.ts';

it.each([
  ['2026-05-01 20:00:00', -5 * HOUR_MS, '2026-05-02T01:00:00.000Z'],
  ['2026-05-01T20:00:00+02:00', -5 * HOUR_MS, '2026-05-01T18:00:00.000Z'],
  ['1777665600', null, '2026-05-01T20:00:00.000Z'],
  ['soon', null, undefined],
  ['', 0, undefined],
])('reads the time "%s" of a clock that is %s ms ahead', (text, offsetMs, instant) => {
  expect(parseGuideTime(text, offsetMs === null ? null : (time) => time - offsetMs)?.toISOString()).toBe(
    instant,
  );
});

it('believes the timestamps of a provider rather than its clock', async () => {
  const row = { title: 'News', start: '2026-05-01 20:00:00', start_timestamp: '1777665600', stop: 7 };
  const zone = async () => (time: number) => time + 5 * HOUR_MS;
  expect(await readXtreamGuide([row], { zone })).toMatchObject([
    { start: row.start, startTime: new Date('2026-05-01T20:00:00Z'), endTime: new Date(7000) },
  ]);
});

const programme = (start: Date, minutes: number) =>
  programmeFromJson({
    title: 'Arena',
    description: 'The final',
    start: '2026-05-01 17:30:00',
    startTimestamp: +start / 1000,
    stopTimestamp: +start / 1000 + minutes * 60,
  });

it('knows how far a programme has run', () => {
  const start = new Date(2026, 4, 1, 20);
  const progress = [-1, 0, 30, 61].map((minute) =>
    airingProgress(programme(start, 60), +start + minute * 60_000),
  );
  expect(progress).toEqual([0, 0, 0.5, 1]);
  expect(airingProgress(programmeFromJson({ start: '1777665600' }))).toBe(0);
});

it('offers replays at the time of the viewer, to be asked for by the clock of the provider', () => {
  const start = new Date(2026, 4, 1, 22, 30);
  const next = new Date(2026, 4, 2, 9);
  const past = [programme(next, 0.5), programme(start, 45), programme(start, 3000), programme(start, 0)];
  const entries = catchUpEntries(past);
  expect(entries).toEqual([
    expect.objectContaining({ timeLabel: '\u206609:00 – 09:00\u2069', durationMin: 1 }),
    {
      title: 'Arena',
      description: 'The final',
      startTime: start,
      timeLabel: '\u206622:30 – 23:15\u2069',
      start: '2026-05-01:17-30',
      durationMin: 45,
    },
    expect.objectContaining({ durationMin: 1440 }),
  ]);
  expect(replayDays(entries)).toEqual([
    { day: +new Date(2026, 4, 2), entries: entries.slice(0, 1) },
    { day: +new Date(2026, 4, 1), entries: entries.slice(1) },
  ]);
});

it('takes both of two programmes that overlap for running, and marks the later one', () => {
  const programmes = ['20:00', '20:50'].map((time) => ({
    title: time,
    description: '',
    start: null,
    startTime: new Date(`2026-05-01T${time}Z`),
    endTime: new Date('2026-05-01T21:00Z'),
  }));
  const time = Date.parse('2026-05-01T20:55Z');
  expect(programmes.map((programme) => isAiringAt(programme, time))).toEqual([true, true]);
  expect(programmeAt(programmes, time)?.title).toBe('20:50');
});
