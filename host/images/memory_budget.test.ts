import { expect, it } from 'vitest';
import { MemoryBudget } from './memory_budget.ts';

it('runs together only what fits, and everything in the end', async () => {
  const budget = new MemoryBudget(10);
  let used = 0;
  let most = 0;
  const ended: number[] = [];
  const run = (bytes: number) =>
    budget.run(bytes, async () => {
      used += bytes;
      most = Math.max(most, used);
      await new Promise((resolve) => setTimeout(resolve, 1));
      used -= bytes;
      ended.push(bytes);
      if (bytes === 7) throw new Error('damaged');
    });
  await Promise.allSettled([6, 10, 7, 3, 1, 9].map(run));
  expect(most).toBe(10);
  expect(ended.toSorted((a, b) => a - b)).toEqual([1, 3, 6, 7, 9, 10]);
});
