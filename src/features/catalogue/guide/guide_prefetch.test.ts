import { beforeEach, expect, it, vi } from 'vitest';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { GuidePrefetch } from './guide_prefetch.ts';

beforeEach(() => void vi.useFakeTimers());

const channels = Array.from(
  { length: 50 },
  (_, streamId) =>
    ({ streamId, epgChannelId: streamId % 2 ? 'guide' : null, isAdult: streamId === 41 }) as LiveChannel,
);
const from = (first: number, count: number, step = 1) =>
  Array.from({ length: count }, (_, i) => first + i * step);

it('fetches the programmes that are looked at first, favourites before all others', async () => {
  const requestEpg = vi.fn(async (_: Iterable<number>) => {});
  const prefetch = new GuidePrefetch({
    guide: { isLoading: false, isEpgSettled: (id) => id === 1, requestEpg },
    channels: () => channels,
    favourites: () => channels.slice(35),
    comesWhole: () => false,
    isLowTierTv: false,
  });
  prefetch.channelsLoaded();
  prefetch.channelsLoaded();
  expect(requestEpg.mock.calls).toEqual([[[...from(35, 8, 2), ...from(3, 16, 2)]]]);

  prefetch.scheduleFavourites();
  await vi.advanceTimersByTimeAsync(300);
  prefetch.scheduleFavourites();
  await vi.advanceTimersByTimeAsync(400);
  expect(requestEpg.mock.calls.slice(1)).toEqual([[[...from(35, 6), ...from(42, 6)]]]);
});
