import { expect, it } from 'vitest';
import { entranceProgress } from './staggered_entrance.tsx';

it('brings rows in one after the other, late ones together', () => {
  expect([entranceProgress(0, 0), entranceProgress(0, 0.39) < 1, entranceProgress(0, 0.4)]).toEqual([
    0,
    true,
    1,
  ]);
  expect([entranceProgress(15, 0.6), entranceProgress(15, 1)]).toEqual([0, 1]);
  expect(entranceProgress(20, 0.8)).toBe(entranceProgress(15, 0.8));
});
