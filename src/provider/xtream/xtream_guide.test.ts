/*
 * Checks how the guide turns a server's clock into instants, with stubbed requests in place of a
 * server. One test covers when the clock is asked for again, the other which offset is used around
 * a clock change.
 */
import { expect, it, vi } from 'vitest';
import { XtreamGuide } from './xtream_guide.ts';

it('asks for the clock of the server until that has answered', async () => {
  const xtreamAction = vi
    .fn(
      async (): Promise<unknown> => ({
        server_info: { time_now: '2026-05-01 15:00:02', timestamp_now: 1777665600 },
      }),
    )
    .mockResolvedValueOnce(null);
  const guide = new XtreamGuide({ generation: 1, xtreamAction, playerApi: xtreamAction });
  const instantOfZero = async () => (await guide.zone())?.(0);
  // The first answer is null, so its zone gives undefined. The second reads 15:00:02 at 20:00:00
  // UTC: the two seconds round away, leaving minus five hours. The third call reuses that answer,
  // hence two requests.
  const instants = [await instantOfZero(), await instantOfZero(), await instantOfZero()];
  expect(instants).toEqual([undefined, 5 * 3_600_000, 5 * 3_600_000]);
  expect(xtreamAction).toHaveBeenCalledTimes(2);
});

it.each([
  ['Europe/Paris', '2026-03-29T01:30', '2026-03-29T00:30'],
  ['Europe/Paris', '2026-03-29T03:30', '2026-03-29T01:30'],
  ['Europe/Paris', '2026-10-25T01:30', '2026-10-24T23:30'],
  ['Europe/Paris', '2026-10-25T20:00', '2026-10-25T19:00'],
  // The clock, an hour ahead of UTC, counts when the name is wrong or unknown.
  ['UTC', '2026-03-29T20:00', '2026-03-29T19:00'],
  ['Nowhere', '2026-03-29T20:00', '2026-03-29T19:00'],
])('asked in winter, a server in %s means by %s the instant %s', async (timezone, written, instant) => {
  const server_info = {
    timezone,
    time_now: '2026-03-28 13:00:00',
    timestamp_now: Date.UTC(2026, 2, 28, 12) / 1000,
  };
  const answer = async () => ({ server_info });
  const zone = await new XtreamGuide({ generation: 1, xtreamAction: answer, playerApi: answer }).zone();
  expect(zone?.(Date.parse(`${written}Z`))).toBe(Date.parse(`${instant}Z`));
});
