import { expect, it } from 'vitest';
import { areOneTitle, type ComparableTitle } from './same_title.ts';

type Row = string | (Partial<ComparableTitle> & { tmdbId?: number });
const titleOf = (row: Row) =>
  ({ kind: 'movie', name: '', ...(typeof row === 'string' ? { name: row, tmdbId: 5 } : row) }) as const;

it.each<[Row, Row, isOne: boolean]>([
  ['Rocky', 'Rocky II', false],
  ['Aladdin\u00a0(1992)', 'Aladdin\u00a0(2019)', false],
  ['Le Parrain 2', 'The Godfather Part II', true],
  ['Fast & Furious (2009)', 'Fast & Furious 4 (2009)', true],
  ['FR - The Office (US)', 'The Office UK', false],
  ['Dark', { name: 'Dark', kind: 'series', tmdbId: 5 }, false],
  ['Dune', { name: 'Dune', tmdbId: 6 }, false],
  ['Le Parrain', { name: 'The Godfather' }, false],
  ['FR - Amélie (2001)', { name: 'Amelie' }, true],
  [{ name: 'Rocky II (1979)' }, { name: 'Rocky 2 (1979)' }, true],
  // The name of a tile has been read already.
  [{ name: 'Space 1999' }, { name: 'Space 1999', rawName: 'FR - Space 1999 (2020)' }, true],
])('tells whether %o and %o are one title: %s', (a, b, isOne) => {
  const [one, other] = [titleOf(a), titleOf(b)];
  expect([areOneTitle(one, other), areOneTitle(other, one)]).toEqual([isOne, isOne]);
});
