import { expect, it, vi } from 'vitest';
import { openChannelLink } from './open_channel_link.ts';

const channels = [
  {
    streamId: 1,
    name: 'Arena HD',
    displayName: null,
    resolutions: [{ streamId: 1 }, { streamId: 2 }],
    otherStreamIds: [4],
  },
  { streamId: 3, name: 'News', displayName: 'My news', resolutions: [], otherStreamIds: [] },
];

it.each([
  ['live/1', true, 1],
  ['live/2?name=Arena', false, 1],
  ['live/4', true, 1],
  ['live/3?name=My+news', false, 3],
  // The numbers may have changed since the list was stored.
  ['live/1?name=News', false, 'later'],
  ['live/1?name=News', true, 1],
  ['live/77?name=FR:+News+FHD', true, 3],
  ['live/77?name=Cinema', true, 'later'],
  ['live/77?name=Cinema&fb=nextup', true, 'missing'],
  ['live/abc', true, undefined],
])('%s, with a fresh list: %s, leads to %s', async (path, isLoaded, expected) => {
  const tune = vi.fn(async () => 'opened');
  const services = { liveTv: { channels, isLoaded }, liveTuner: { tune } };
  const answer = await openChannelLink(new URL(`korvello://content/${path}`), services as never);
  if (typeof expected !== 'number') return expect([answer, tune.mock.calls]).toEqual([expected, []]);
  expect(tune).toHaveBeenCalledWith(expect.objectContaining({ streamId: expected }));
});
