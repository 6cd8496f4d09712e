/*
 * Checks the readers of loosely typed provider fields against numbers, texts, arrays and missing
 * values, including those that have to give null or an empty list.
 */
import { expect, it } from 'vitest';
import { categoryIdsOfRow, nonEmptyText, parseLeadingInt, readIntLoose, readTmdbId } from './row_values.ts';

// Twenty nines exceed the safe integers, so the number is null while the text stays whole. An
// empty array becomes an empty text, hence null twice.
it.each([
  // value, loose, text
  [42, 42, '42'],
  ['42', 42, '42'],
  ['12abc', 12, '12abc'],
  [['45'], 45, '45'],
  [' -3 ', -3, ' -3 '],
  [7.9, 7, '7.9'],
  ['0', 0, '0'],
  ['abc', null, 'abc'],
  ['', null, null],
  [[], null, null],
  [{}, null, null],
  [null, null, null],
  [undefined, null, null],
  ['99999999999999999999', null, '99999999999999999999'],
])('reads %j', (value, loose, text) => {
  expect([readIntLoose(value), nonEmptyText(value)]).toEqual([loose, text]);
});

// An id has to be above 0, so "0", false and "" fall through to `tmdb`.
it.each([
  [{ tmdb_id: 0, tmdb: '603' }, 603],
  [{ tmdb_id: '', tmdb: 603 }, 603],
  [{ tmdb_id: false, tmdb: '603' }, 603],
  [{ tmdb_id: '+12', tmdb: 603 }, 12],
  [{ tmdb_id: '-5' }, null],
  [{ tmdb_id: '0', tmdb: 603 }, 603],
  [{ tmdb_id: 603, tmdb: 0 }, 603],
  [{}, null],
])('finds the TMDB id in %j', (row, id) => expect(readTmdbId(row)).toBe(id));

it('reads the number that a text begins with', () => {
  expect(['  -12 apes', '7x', 'x7'].map(parseLeadingInt)).toEqual([-12, 7, null]);
});

// A `category_ids` that is no array is ignored. "3" with [3, 9] joins to "3,3,9", and the repeated
// 3 is dropped.
it.each([
  [{ category_id: '3' }, ['3']],
  [{ category_id: '3', category_ids: [3, 9] }, ['3', '9']],
  [{ category_id: '3,9' }, ['3', '9']],
  [{ category_id: null, category_ids: ['9'] }, ['9']],
  [{ category_id: '', category_ids: 9 }, []],
])('finds the categories in %j', (row, ids) => expect(categoryIdsOfRow(row)).toEqual(ids));
