import { expect, it } from 'vitest';
import { presentIds } from './present_categories.ts';

it.each([
  ['are exchanged', { 5: 'Family', 7: 'Horror' }, '7'],
  ['get another name', { 5: 'Terror', 7: 'Family' }, '5'],
  ['go, and others get their numbers', { 5: 'Family' }, ''],
  ['get a second number', { 5: 'Horror', 7: 'Family', 9: 'Horror' }, '5,9'],
])('follows an open category when numbers %s', (_, now, expected) => {
  const listOf = (names: Record<string, string>) => Object.entries(names).map(([id, name]) => ({ id, name }));
  expect(presentIds('5', listOf({ 5: 'Horror', 7: 'Family' }), listOf(now))).toBe(expected);
});
