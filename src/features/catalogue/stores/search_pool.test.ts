import { expect, it } from 'vitest';
import { SearchPool } from './search_pool.ts';

it('keeps the former list until a new one has come, and asks again after a failure', async () => {
  const answers: ((items: readonly number[] | Error) => void)[] = [];
  const pool = new SearchPool<number>({
    fetch: () =>
      new Promise((resolve, reject) =>
        answers.push((items) => (items instanceof Error ? reject(items) : resolve(items))),
      ),
    idsOf: (item) => [item],
    onLoaded: () => {},
    onFailed: () => {},
  });
  const first = pool.load();
  answers[0]!([1]);
  await first;

  pool.reload();
  const refused = pool.load();
  expect(pool.byId(1)).toBe(1);
  answers[1]!(new Error('away'));
  await refused;
  expect(pool.items).toEqual([1]);

  const again = pool.load();
  pool.reload();
  answers[2]!([2]);
  await again;
  // That was asked for before the latest list came.
  expect(pool.items).toEqual([1]);
  answers[3]!([3]);
  await pool.load();
  expect(pool.items).toEqual([3]);
  await pool.load();
  expect(answers).toHaveLength(4);
});
