import { expect, it } from 'vitest';
import { filedAnew } from './filed_anew.ts';
import { groupRows } from './group_rows.ts';
import { categoryIdsOf } from './item_categories.ts';

const listOf = (names: Record<string, string>) => Object.entries(names).map(([id, name]) => ({ id, name }));
const films = groupRows('movie', [
  { stream_id: 1, name: 'Dune HD', category_id: '5' },
  { stream_id: 2, name: 'Dune 4K', category_id: '7' },
  { stream_id: 3, name: 'Heat', category_id: '5' },
  { stream_id: 4, name: 'Joker', category_id: '8' },
]);

it.each([
  ['stay', { 5: 'Horror', 7: 'Family', 8: 'War' }, ['2,1 in 5,7', '3 in 5', '4 in 8']],
  ['are exchanged', { 5: 'Family', 7: 'Horror', 8: 'War' }, ['2,1 in 7,5', '3 in 7', '4 in 8']],
  ['get another name', { 5: 'Terror', 7: 'Family', 8: 'War' }, ['2,1 in 5,7', '3 in 5', '4 in 8']],
  ['go for a while', { 7: 'Family', 8: 'War' }, ['2,1 in 5,7', '3 in 5', '4 in 8']],
  ['go, and others get their numbers', { 5: 'Family', 8: 'War' }, ['2 in 5', '4 in 8']],
])('files held titles by the names of their categories when these %s', (_, now, expected) => {
  const filed = filedAnew(films, listOf({ 5: 'Horror', 7: 'Family', 8: 'War' }), listOf(now));
  expect(filed.map((film) => `${film.versions.map(({ id }) => id)} in ${categoryIdsOf(film)}`)).toEqual(
    expected,
  );
});
