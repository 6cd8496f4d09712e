/*
 * Table test of gridStep on ten items in four columns, as drawn below.
 */
import { expect, it } from 'vitest';
import { gridStep } from './grid_step.ts';

// 0 1 2 3
// 4 5 6 7
// 8 9
it.each([
  ['on within the row', 5, 1, 0, 6],
  ['back within the row', 5, -1, 0, 4],
  ['out at the end of a row', 7, 1, 0, null],
  ['out at its start', 4, -1, 0, null],
  ['out behind the last item', 9, 1, 0, null],
  ['down', 1, 0, 1, 5],
  ['up', 8, 0, -1, 4],
  ['down into a shorter row', 7, 0, 1, 9],
  ['out of the last row', 8, 0, 1, null],
  ['out of the first row', 2, 0, -1, null],
])('leads %s', (_, index, across, down, next) => {
  // Down from 7 gives 11, past the end, but row 1 is not the last, so it lands on 9.
  expect(gridStep({ index, columns: 4, itemCount: 10, across, down })).toBe(next);
});
