import { expect, it } from 'vitest';
import { positiveIntOf, realOf, rowOf, textOf, timeOf, wholeNumberOf, yearOf } from './read_values.ts';

it.each([
  // value, text, whole, positive, real
  [42, '42', 42, 42, 42],
  ['42', '42', 42, 42, 42],
  [' -3 ', ' -3 ', -3, null, -3],
  [42.9, '42.9', 42, 42, 42.9],
  ['42.9', '42.9', null, null, 42.9],
  ['12abc', '12abc', null, null, null],
  ['99999999999999999999', '99999999999999999999', null, null, 1e20],
  ['', null, null, null, null],
  [false, 'false', null, null, null],
  [{}, null, null, null, null],
  [undefined, null, null, null, null],
])('reads %j', (value, text, whole, positive, real) => {
  expect([textOf(value), wholeNumberOf(value), positiveIntOf(value), realOf(value)]).toEqual([
    text,
    whole,
    positive,
    real,
  ]);
});

it('reads a date without a time as local midnight, and only dates written year first', () => {
  expect(timeOf('2026-05-01')).toBe(new Date(2026, 4, 1).getTime());
  expect(timeOf('2026-05-01T20:00:00Z')).toBe(Date.UTC(2026, 4, 1, 20));
  expect([timeOf('1 May 2026'), timeOf(1_777_000_000)]).toEqual([null, null]);
  expect(['2026-05-01', 2026, '26'].map(yearOf)).toEqual([2026, 2026, null]);
});

it('takes no array for an object', () => expect(rowOf(['a'])).toEqual({}));
