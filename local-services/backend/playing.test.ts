import { expect, it, onTestFinished, vi } from 'vitest';
import { startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../testing.ts';

async function open() {
  const services = await startServices({ store: new MemoryStore(), provider: { entries: 600 } });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  await addTestPlaylist(call, demoPlaylist(services.settings.KORVELLO_DEMO_ADDRESS));
  const { channels } = (await call('GET /player/live/channels')).data;
  const streamIds = channels.slice(0, 40).map(({ streamId }: { streamId: number }) => streamId);
  const strike = vi.spyOn(services.weather, 'strike');
  /** How many channels got an answer, and what it cost the provider. */
  const readGuide = async () => {
    strike.mockClear();
    const { epg } = (await call('POST /player/live/epg/batch', { streamIds })).data;
    const requests = strike.mock.calls.filter(([, path]) => /get_short_epg|xmltv/.test(path)).length;
    return [Object.keys(epg).length, requests];
  };
  return { weather: services.weather, readGuide };
}

it.each([
  ['an empty guide', { body: '<tv></tv>' }],
  ['no guide', { status: 404 }],
])('finds out once that a server has %s', async (_, storm) => {
  const { weather, readGuide } = await open();
  weather.on('get_short_epg', { body: '{"epg_listings":[]}' });
  weather.on('/xmltv.php', storm);
  expect([await readGuide(), await readGuide()]).toEqual([
    [40, 7],
    [40, 0],
  ]);
});

it('asks for one channel after the other until the server has been asked too much', async () => {
  const { weather, readGuide } = await open();
  const [answered] = await readGuide();
  expect(answered).toBe(40);
  weather.on('get_short_epg', { mostIn10s: 10 });
  expect(await readGuide()).toEqual([10, 11]);
});

it('answers before a device gives up, although the provider needs seven seconds for each channel', async () => {
  const { weather, readGuide } = await open();
  await readGuide();
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  weather.on('get_short_epg', { wait: async () => void vi.advanceTimersByTime(7000) });
  expect(await readGuide()).toEqual([3, 3]);
});
