/*
 * Runs each name through both year readers, so that a row shows where the year stated apart from
 * the title differs from the loosely found one.
 */
import { expect, it } from 'vitest';
import { parseTitleYear, parseYearLoose } from './title_years.ts';

it.each([
  // name, stated year, loose year
  ['Blade Runner 2049', null, 2049],
  ['Dune (2021)', 2021, 2021],
  ['|FR| Dune | 2021 4K', 2021, 2021],
  ['Dune 2021 (1984)', 1984, 1984],
  ['Dune [2021] (1984)', 2021, 1984],
  ['Dune 1984 2021', 2021, 1984],
  ['Channel 20211', null, null],
  [null, null, null],
])('finds the years of "%s"', (name, stated, loose) => {
  expect([parseTitleYear(name), parseYearLoose(name)]).toEqual([stated, loose]);
});
