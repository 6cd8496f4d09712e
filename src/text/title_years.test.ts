import { expect, it } from 'vitest';
import { parseTitleYear, parseYearLoose, yearTextOf } from './title_years.ts';

it.each([
  // name, stated year, loose year, year of its group
  ['Blade Runner 2049', null, 2049, '2049'],
  ['Dune (2021)', 2021, 2021, '2021'],
  ['Dune - 2021', 2021, 2021, '2021'],
  ['FR - Dune - 2021 MULTI 4K', 2021, 2021, '2021'],
  ['|FR| Dune | 2021 4K', 2021, 2021, '2021'],
  ['Dune 2021 4K', null, 2021, '2021'],
  ['Dune 2021 (1984)', 1984, 1984, '1984'],
  ['Dune 1984 2021', null, 1984, '2021'],
  ['Channel 20211', null, null, null],
  [null, null, null, null],
])('finds the years of "%s"', (name, stated, loose, group) => {
  expect([parseTitleYear(name), parseYearLoose(name), yearTextOf(name)]).toEqual([stated, loose, group]);
});
