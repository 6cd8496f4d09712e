import { expect, it } from 'vitest';
import { collectShortEpg } from './short_epg_collection.ts';

it("reads times without timestamps on the provider's clock", async () => {
  const fiveHoursAhead = async () => (writtenMs: number) => writtenMs - 5 * 3_600_000;
  const rows = [
    { title: 'A', start: '2026-05-01 20:00:00', end: '2026-05-01 21:00:00' },
    { title: 'B', start: '2026-05-01 21:00:00', start_timestamp: '1777651200', stop_timestamp: 1777654800 },
  ];
  const { guides } = await collectShortEpg(
    { getShortEpg: async () => rows, zone: fiveHoursAhead },
    [{ streamId: 1, name: 'Arena', category: null, epgChannelId: null }],
    10,
    () => false,
  );
  expect(guides[0]!.programmes.map(({ startMs }) => new Date(startMs).toISOString())).toEqual([
    '2026-05-01T15:00:00.000Z',
    '2026-05-01T16:00:00.000Z',
  ]);
});
