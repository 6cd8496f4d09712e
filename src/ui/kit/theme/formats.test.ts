import { expect, it } from 'vitest';
import { formatCount, formatDateLocalized, formatDuration } from './formats.ts';

const date = new Date(2026, 7, 5, 9, 4);

it.each([
  ['en', 'EEE d MMM', 'Wed 5 Aug'],
  ['en', 'EEE d MMM, HH:mm', 'Wed 5 Aug, 09:04'],
  ['fr', 'EEEE d MMMM yyyy', 'mercredi 5 août 2026'],
  ['pt-BR', 'd/MM', '5/08'],
  ['en', 'Hm', '09:04'],
  ['en', 'yMMMd', 'Aug 5, 2026'],
  ['fr', 'yMMMd', '5 août 2026'],
  ['fr_FR', 'EEEE', 'mercredi'], // not a tag: its language is understood
  ['iw', 'EEEE d', 'יום רביעי 5'],
  ['fra', 'MMMM', 'août'],
  ['xx', 'EEE d MMM', '05/08'],
])('%s writes "%s" as "%s"', (locale, pattern, text) => {
  expect(formatDateLocalized(locale, pattern, date)).toBe(text);
});

it.each([
  [45, 2, '45 min'],
  [120, 2, '2 h'],
  [125, 2, '2 h 05'],
  [65, 1, '1 h 5'],
])('writes %i minutes with %i digits as "%s", apart from right-to-left text', (minutes, digits, text) => {
  expect(formatDuration(minutes, digits)).toBe(`\u2066${text}\u2069`);
});

it('groups thousands as the language does', () => {
  expect([formatCount('en', 12345), formatCount('pt-BR', 12345)]).toEqual(['12,345', '12.345']);
});
