import { expect, it, vi } from 'vitest';
import { loadCode, setHostKnown } from './known_host.ts';

it('loads from the next host what the end of one has cut off', async () => {
  vi.useFakeTimers();
  const load = vi.fn(async () => 'code').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const code = loadCode(load);
  await vi.advanceTimersByTimeAsync(10);
  const connection = {};
  setHostKnown(connection, false); // noticed a moment late
  await vi.advanceTimersByTimeAsync(5000);
  expect(load).toHaveBeenCalledTimes(1);
  setHostKnown(connection, true);
  expect(await code).toBe('code');
});
