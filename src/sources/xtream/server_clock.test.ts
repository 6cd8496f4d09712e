/*
 * Checks that a null answer is not kept but a good one is: three reads need two calls.
 */
import { expect, it, vi } from 'vitest';
import { XtreamServerClock } from './server_clock.ts';

it('asks for the clock of the server until that has answered', async () => {
  const xtreamAction = vi
    .fn(
      async (): Promise<unknown> => ({
        server_info: { time_now: '2026-05-01 15:00:02', timestamp_now: 1777665600 },
      }),
    )
    .mockResolvedValueOnce(null);
  const clock = new XtreamServerClock({ generation: 1, xtreamAction });
  const offsets = [await clock.zoneOffsetMs(), await clock.zoneOffsetMs(), await clock.zoneOffsetMs()];
  // 15:00:02 is 4:59:58 behind the timestamp's 20:00:00 UTC, which rounds to minus five hours.
  expect(offsets).toEqual([null, -5 * 3_600_000, -5 * 3_600_000]);
  expect(xtreamAction).toHaveBeenCalledTimes(2);
});
