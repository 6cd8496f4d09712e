import { beforeEach, describe, expect, it, vi } from 'vitest';
import { formatClock } from '#core/days.ts';
import { type Programme, programmeAt } from '#features/catalogue';
import { GuideCursor } from './guide_cursor.ts';

/** A time in the viewer's time zone. */
const at = (clock: string) => Date.parse(`2026-05-01T${clock}`);
const programme = (start: string, end: string) =>
  ({ startTime: new Date(at(start)), endTime: new Date(at(end)) }) as Programme;
const evening = [
  programme('20:00', '21:00'),
  programme('21:00', '22:15'),
  programme('22:15', '23:00'),
] as const;

const now = at('20:20');
let cursor: GuideCursor;
beforeEach(() => {
  cursor = new GuideCursor(now);
});
const clock = (time: number) => formatClock(new Date(time));
const place = () => [clock(cursor.view.window.start), clock(cursor.view.time)];
const forward = (programmes: readonly Programme[] = evening) => {
  cursor.moveForward(programmeAt(programmes, cursor.view.time), now);
  return place();
};
const back = (programmes: readonly Programme[] = evening) =>
  cursor.moveBack(programmeAt(programmes, cursor.view.time), now) && place();

it('goes from programme to programme, and the window with it', () => {
  expect(forward()).toEqual(['20:00', '21:00']);
  expect(forward()).toEqual(['20:00', '22:15']);
  expect(forward()).toEqual(['21:00', '23:00']);
  // Nothing is known from eleven on.
  expect(back()).toEqual(['21:00', '22:30']);
  expect(back()).toEqual(['21:00', '22:14']);
  expect(back()).toEqual(['20:30', '20:59']);
});

it('ends a day from now in both directions', () => {
  for (let step = 0; step < 60; step++) forward([]);
  expect(cursor.view.window.start).toBe(at('20:00') + 24 * 3_600_000);
  expect(cursor.view.time).toBe(cursor.view.window.start + 149 * 60_000);
  for (let step = 0; step < 110; step++) back([]);
  expect(cursor.view.window.start).toBe(at('20:00') - 24 * 3_600_000);
  expect(cursor.view.time).toBe(cursor.view.window.start);
  expect(back([])).toBe(false);
});

describe('with the clock', () => {
  it.each([
    ['20:44', '20:00'],
    ['20:45', '20:30'],
    ['00:10', '23:30'],
  ])('at %s the window begins at %s', (time, start) => {
    cursor.followClock(at(time));
    expect(place()).toEqual([start, time]);
  });

  it('the window stays at the present while the clock repeats an hour', () => {
    vi.stubEnv('TZ', 'Europe/Paris');
    const repeated = Date.parse('2026-10-25T01:50:00Z');
    cursor.followClock(repeated);
    expect(repeated - cursor.view.window.start).toBe(20 * 60_000);
    vi.unstubAllEnvs();
  });

  it('a time that was chosen stays until it is out of sight', () => {
    forward();
    cursor.followClock(at('20:50'));
    expect(place()).toEqual(['20:30', '21:00']);
    cursor.followClock(at('21:50'));
    expect(place()).toEqual(['21:30', '21:50']);
    cursor.followClock(at('22:00'));
    expect(place()).toEqual(['21:30', '22:00']);
  });

  it('a window that was moved stays until the viewer returns to the present, or for an hour', () => {
    expect(cursor.returnToNow(now)).toBe(false);
    back();
    cursor.followClock(at('20:50'));
    expect(place()).toEqual(['19:30', '19:59']);
    expect(cursor.returnToNow(at('20:50'))).toBe(true);
    expect(place()).toEqual(['20:30', '20:50']);
    expect(cursor.returnToNow(now)).toBe(false);

    for (let step = 0; step < 5; step++) forward([]);
    const moved = place();
    cursor.followClock(now + 50 * 60_000);
    expect(place()).toEqual(moved);
    cursor.followClock(now + 14 * 3_600_000);
    expect(place()).toEqual(['10:00', '10:20']);
  });
});
