/*
 * Checks how long `Memo` trusts a result, by asking twice under a fake clock and counting the
 * lookups. Validity is five minutes and ends exactly there: four minutes reuse the result, five do
 * not.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { Memo } from './memo.ts';

const START = Date.UTC(2026, 4, 1);
beforeEach(() => void vi.useFakeTimers({ now: START }));

it.each([
  ['keeps a result for as long as it is valid', 4 * MINUTE_MS, 1],
  ['looks up anew what is older', 5 * MINUTE_MS, 2],
  ['looks up anew what was found while the clock was ahead', -2 * HOUR_MS, 2],
])('%s', async (_, passedMs, lookUps) => {
  const memo = new Memo<number>();
  const lookUp = vi.fn(async () => 1);
  for (const time of [START, START + passedMs]) {
    vi.setSystemTime(time);
    await memo.get('a', lookUp, () => 5 * MINUTE_MS);
  }
  expect(lookUp).toHaveBeenCalledTimes(lookUps);
});
