import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { LifeCycles } from './life_cycle.ts';

it('goes on after a step that fails', async () => {
  const next = vi.fn();
  const fail = () => {
    throw new Failure('unavailable');
  };
  const tvWarmUp = [fail, next].map((load) => ({ delayMs: 0, load }));
  const lifeCycles = new LifeCycles({} as never, [{ tvWarmUp, refreshWhenStale: { live6h: [fail, next] } }]);
  for (const { load } of lifeCycles.tvWarmUp) await load();
  for (const refresh of lifeCycles.staleRefreshes('live6h')) await refresh();
  expect(next).toHaveBeenCalledTimes(2);
});
