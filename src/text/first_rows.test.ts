import { expect, it } from 'vitest';
import { FirstRows } from './first_rows.ts';

// Among so many keys some twenty pairs have the same hash.
it('finds the first row of each key among 150,000', () => {
  const keys = Array.from({ length: 200_000 }, (_, row) => `${(row % 150_000) ** 2} films`);
  const firstRows = new FirstRows((row) => keys[row]!);
  expect(keys.filter((key, row) => firstRows.claim(key, row) !== row % 150_000)).toEqual([]);
});
