import { expect, it } from 'vitest';
import type { Programme } from '#features/catalogue';
import { stepInTime } from './step_in_time.ts';

const at = (minute: number) => minute * 60_000;
const window = { start: at(0), end: at(240) };
const programme = (start: number, end: number) =>
  ({ startTime: new Date(at(start)), endTime: new Date(at(end)) }) as Programme;

it.each([
  ['to the next programme', 1, 30, programme(20, 60), 60],
  ['no further than the last programme', 1, 200, programme(180, 300), 200],
  ['half an hour on in a gap', 1, 30, null, 60],
  ['to the end of the window in a gap', 1, 230, null, 239],
  ['into the previous programme', -1, 30, programme(20, 60), 19],
  ['to the start of the window first', -1, 30, programme(-60, 60), 0],
  ['out of the guide from there', -1, 0, programme(-60, 60), null],
  ['half an hour back in a gap', -1, 45, null, 15],
  ['out of the guide from a gap at the start', -1, 0, null, null],
] as const)('moves %s', (_, step, from, on, to) => {
  const next = stepInTime(step, { time: at(from), programme: on, window });
  expect(next && next / 60_000).toBe(to);
});
