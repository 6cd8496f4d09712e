import { expect, it } from 'vitest';
import { needsDarkBadgeTile } from './built_in_badges.ts';

it.each([
  ['4370', null, true],
  [null, 'Formula 1', true],
  [null, 'Ligue 1', true],
  ['4328', 'Formula 1', false],
  [null, 'Premier League', false],
  [null, null, false],
])('knows whether the badge of %s, %s is white', (id, name, isWhite) =>
  expect(needsDarkBadgeTile(id, name)).toBe(isWhite),
);
