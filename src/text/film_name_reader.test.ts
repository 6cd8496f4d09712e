import { expect, it } from 'vitest';
import { FilmNameReader, readFilmName } from './film_name_reader.ts';

const frames = [
  ...['*', '|FR| * (2010) [4K]', 'DE | * - 1999 MULTI HD BKP', '[Saga] * (VOSTFR) HDR', '* | Part 2 |'],
  // Here the words count.
  ...['( * )', '[ * ]', '[ (]) * ]', '| * HD |', '* ++v', '* (x) HD', 'Dolby *', '\0 * (\0)'],
];
const titles = [
  ...['Le Port', "L'Île: d’or - 2", 'I, Robot', 'نهر', 'ΟΔΟΣ', 'ab', 'd', 'Full', 'Visionary'],
  ...['Un monde en feu', 'Mon frère', 'MULTİ', 'Low Atmos', 'Arena 2160', '1917', ''],
];

it.each(frames)('reads names like "%s" as the patterns do', (frame) => {
  const names = titles.map((title) => frame.replace('*', title));
  const reader = new FilmNameReader();
  expect(names.map((name) => reader.read(name))).toEqual(names.map(readFilmName));
});
