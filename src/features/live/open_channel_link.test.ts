import { expect, it, vi } from 'vitest';
import { openChannelLink } from './open_channel_link.ts';

const channels = [
  { streamId: 1, name: 'Arena HD', displayName: null },
  { streamId: 3, name: 'News', displayName: 'My news' },
  { streamId: 4, name: 'Canal+ 100 %', displayName: null },
];
// 2 is another quality of the first.
const channelByStreamId = (id: number) => channels[[1, 2].includes(id) ? 0 : id === 3 ? 1 : 99] ?? null;

it.each([
  ['live/1', true, 1],
  ['live/2?name=Arena', false, 1],
  ['live/3?name=My+news', false, 3],
  // The numbers may have changed since the list was stored.
  ['live/1?name=News', false, 'later'],
  ['live/1?name=News', true, 3],
  ['live/1?name=Canal%2B+100+%25', true, 4],
  ['live/1?name=Cinema', true, 'liveTv'],
  ['live/1?name=Cinema&fb=nextup', true, 'missing'],
  ['live/77', true, 'later'],
  ['live/77?name=FR:+News+FHD', true, 3],
  ['live/77?name=Cinema', true, 'liveTv'],
  ['live/77?name=Cinema&fb=nextup', true, 'missing'],
  ['live/abc', true, undefined],
])('%s, with a fresh list: %s, leads to %s', async (path, isLoaded, expected) => {
  const tune = vi.fn(async () => 'opened');
  const open = vi.fn();
  const liveTv = { channels, channelByStreamId, isLoaded };
  const services = { liveTv, liveTuner: { tune }, destinations: { open } };
  const answer = await openChannelLink(new URL(`korvello://content/${path}`), services as never);
  if (typeof expected !== 'number')
    return expect([answer ?? open.mock.lastCall?.[0], tune.mock.calls]).toEqual([expected, []]);
  expect(tune).toHaveBeenCalledWith(expect.objectContaining({ streamId: expected }));
});
