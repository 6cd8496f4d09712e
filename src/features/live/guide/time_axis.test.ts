import { describe, expect, it } from 'vitest';
import { formatClock } from '#core/days.ts';
import type { Programme } from '#features/catalogue';
import {
  followClock,
  gapAround,
  guideWindowAt,
  halfHourMarks,
  minutesInto,
  placeOnAxis,
  timeRangeLabel,
} from './time_axis.ts';

/** A time in the viewer's time zone. */
const at = (clock: string) => Date.parse(`2026-05-01T${clock}`);
const programme = (start: string, end: string | null) =>
  ({ startTime: new Date(at(start)), endTime: end && new Date(at(end)) }) as Programme;
const window = guideWindowAt(at('20:47:35'));

it('shows four hours from half an hour ago, with marks at full and half hours', () => {
  expect([window.start, window.end]).toEqual([at('20:17:00'), Date.parse('2026-05-02T00:17:00')]);
  const marks = halfHourMarks(window).map((mark) => formatClock(new Date(mark)));
  expect(marks).toEqual(['20:30', '21:00', '21:30', '22:00', '22:30', '23:00', '23:30', '00:00']);
  expect(halfHourMarks(guideWindowAt(at('21:00:00')))[0]).toBe(at('20:30:00'));
  expect(minutesInto(window, at('20:47:59'))).toBe(30);
});

it.each([
  ['14:27:00', '13:37:00'],
  ['14:27:30', '13:57:00'],
  // The clock of the device was wrong.
  ['11:00:10', '10:30:00'],
])('opened at 14:07, it begins at %s still or again at %s', (now, start) => {
  expect(followClock(guideWindowAt(at('14:07:40')), at(now)).start).toBe(at(start));
});

describe('a programme', () => {
  it.each([
    ['that began before', '19:00', '21:00', { start: 0, minutes: 43 }],
    ['in between', '21:00', '21:45', { start: 43, minutes: 45 }],
    ['that is over', '18:00', '20:17', null],
    ['shorter than a minute', '21:00:10', '21:00:50', null],
    ['without an end', '21:00', null, null],
  ])('%s has its place', (_, start, end, place) => {
    expect(placeOnAxis(window, programme(start, end))).toEqual(place);
  });

  it('is missing between its neighbours, for half an hour of the clock', () => {
    const known = [programme('20:30', '21:10'), programme('22:20', '23:00')];
    const gapAt = (time: string) => timeRangeLabel(gapAround(known, at(time), window) as Programme);
    expect(gapAt('21:15')).toBe('21:10 - 21:30');
    expect(gapAt('21:45')).toBe('21:30 - 22:00');
    expect(gapAt('22:15')).toBe('22:00 - 22:20');
    expect(gapAt('20:20')).toBe('20:17 - 20:30');
  });

  it('tells its times, if it has both', () => {
    expect(timeRangeLabel(programme('09:05', '10:00'))).toBe('09:05 - 10:00');
    expect(timeRangeLabel(programme('09:05', null))).toBe('');
  });
});
