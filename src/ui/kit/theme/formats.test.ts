/*
 * Pins the exact text that the formatters write in several languages, mostly at the values where
 * the unit or wording changes. Durations and ages use the application's real translations through
 * `textsIn`, while dates, sizes and counts need only a locale.
 */
import { expect, it } from 'vitest';
import { textsIn } from '#app/testing/texts_in.ts';
import {
  formatCount,
  formatDateLocalized,
  formatDecimal,
  formatDuration,
  formatSize,
  formatTimeAgo,
  formatTimeLeft,
} from './formats.ts';

/**
 * Months count from 0, so 7 is August. The single-digit day, hour and minute show where a zero is
 * added.
 */
const date = new Date(2026, 7, 5, 9, 4);

// Patterns with separators keep their order, and letters alone leave it to the locale, except that
// English is put in day, month, year order. An unknown language falls back to day/month in digits.
it.each([
  ['en', 'EEE d MMM', 'Wed 5 Aug'],
  ['en', 'EEE d MMM, HH:mm', 'Wed 5 Aug, 09:04'],
  ['fr', 'EEEE d MMMM yyyy', 'mercredi 5 août 2026'],
  ['pt-BR', 'd/MM', '5/08'],
  ['en', 'Hm', '09:04'],
  ['en', 'yMMMd', '5 Aug 2026'],
  ['fr', 'yMMMd', '5 août 2026'],
  ['fr_FR', 'EEEE', 'mercredi'], // not a tag: its language is understood
  ['iw', 'EEEE d', 'יום רביעי 5'],
  ['fra', 'MMMM', 'août'],
  ['xx', 'EEE d MMM', '05/08'],
])('%s writes "%s" as "%s"', (locale, pattern, text) => {
  expect(formatDateLocalized(locale, pattern, date)).toBe(text);
});

it.each([
  ['en', 'Just now, 59 minutes ago, 1 hour ago, 23 hours ago, 1 day ago'],
  ['fr', 'À l’instant, Il y a 59 minutes, Il y a 1 heure, Il y a 23 heures, Il y a 1 jour'],
  ['ar', 'الآن, قبل 59 دقيقة, قبل ساعة واحدة, قبل 23 ساعة, قبل يوم واحد'],
] as const)('says how long ago something was in %s', async (language, texts) => {
  const t = await textsIn(language);
  // A negative age, from a clock that runs behind, reads as just now. Units are rounded down: 1439
  // minutes are 23 hours, and 1440 make the first day.
  const ages = [-5, 59, 60, 1439, 1440].map((minutes) => formatTimeAgo(t, language, minutes * 60_000));
  expect(ages.join(', ')).toBe(texts);
});

it.each([
  ['en', '45 min, 2 h, 2 h 05', '1 min left, 1 h 05 left'],
  ['pt-PT', '45 min, 2 h, 2 h 05', 'Falta 1 min, Falta 1 h 05'],
  ['ar', '45 د, 2 س, 2 س 05 د', 'متبقٍ 1 د, متبقٍ 1 س 05 د'],
] as const)('writes durations in %s', async (language, durations, left) => {
  const t = await textsIn(language);
  expect([45, 120, 125].map((minutes) => formatDuration(t, minutes)).join(', ')).toBe(durations);
  // 65 minutes begin with a 1, so Portuguese takes the singular "Falta" for both.
  expect([1, 65].map((minutes) => formatTimeLeft(t, minutes)).join(', ')).toBe(left);
});

it.each([
  ['en', '8.0'],
  ['pt-PT', '8,0'],
  ['ar', '8.0'],
])('writes a rating in %s as %s', (language, text) => expect(formatDecimal(language, 8)).toBe(text));

it.each([
  ['en', '0 MB, 300 kB, 2 MB, 8.0 GB'],
  ['fr', '0 Mo, 300 ko, 2 Mo, 8,0 Go'],
  ['ar', '0 م.ب, 300 كيلوبايت, 2 م.ب, 8.0 غ.ب'],
])('writes sizes in %s', (language, text) => {
  // 1023 bytes are below a kilobyte and show as 0 MB; 1.5 MB rounds up to 2. Only gigabytes keep a
  // decimal.
  const sizes = [1023, 300 * 2 ** 10, 1.5 * 2 ** 20, 8 * 2 ** 30];
  // Intl may put a non-breaking space before the unit, so every kind of space is made plain before
  // comparing.
  expect(sizes.map((bytes) => formatSize(language, bytes).replace(/\s/g, ' ')).join(', ')).toBe(text);
});

it('groups thousands as the language does', () => {
  expect([formatCount('en', 12345), formatCount('pt-BR', 12345)]).toEqual(['12,345', '12.345']);
});
