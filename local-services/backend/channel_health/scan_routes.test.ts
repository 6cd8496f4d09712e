/*
 * Runs channel scans against a started set of services, with a provider whose behaviour the tests
 * disturb through its weather. The tests check what survives when a viewer leaves, when the time
 * of a scan runs out and when a player takes the connection, and how a list's streams decide its
 * connection limit. Just the Date is faked, so cool-downs and time budgets can be skipped while
 * real timers and network calls go on. Each test starts its own services with an empty store and
 * closes them when it ends.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { ProviderLines } from '#host/requests/provider_line.ts';
import { startOddServer } from '#host/testing/raw_server.ts';
import { MINUTE_MS } from '../../durations.ts';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';

it('keeps what it has measured when a viewer leaves during a later scan', async () => {
  const services = await startServices({ store: new MemoryStore(), provider: { entries: 600 } });
  onTestFinished(() => services.close());
  const { call, token } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { type: 'M3U' }));
  const scan = `/playlists/${id}/channels/health?forceRefresh=true&samplePerCategory=1`;
  // The first scan completes and gives the number of results that must still be there at the end.
  const { total, up, slow } = (await call(`GET ${scan}`)).data;
  expect(up + slow).toBe(total);

  // A forced scan within 15 s of the last one would be refused with 429, so the clock moves on by
  // a minute.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  services.weather.on('/demo/demo/', { silent: true });
  const headers = { Authorization: `Bearer ${token}` };
  // The request is given up after 200 ms, which stands for the viewer who leaves. The rejected
  // fetch is expected and therefore swallowed.
  const signal = AbortSignal.timeout(200);
  await fetch(`${services.settings.KORVELLO_API_URL}/api${scan}`, { headers, signal }).catch(() => {});
  // The next scan waits for the end of that one.
  services.weather.clear();
  // Probing one channel joins the same queue as the scans of this playlist. Its answer thus proves
  // that the abandoned scan has ended and saved, and the categories can be read without a race.
  const [channel] = (await call(`GET /playlists/${id}/channels/search?q=hd`)).data.results;
  await call(`GET /playlists/${id}/channels/${channel.index}/health`);
  const { globalSummary } = (await call(`GET /playlists/${id}/channels/categories`)).data;
  expect(globalSummary.total).toBeGreaterThanOrEqual(total);
});

it('tells only what it has measured when its time is over, and goes on there in the next scan', async () => {
  const lines = new ProviderLines();
  const services = await startServices({ store: new MemoryStore(), lines });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { viewer: 'single' }));
  const { totalChannels } = (await call(`GET /playlists/${id}/channels/categories`)).data;
  vi.useFakeTimers({ toFake: ['Date'] });
  // Moves the faked clock without waiting.
  const pass = (ms: number) => void vi.setSystemTime(Date.now() + ms);
  // The original is bound before the spy replaces it, so that the mock can pass requests on
  // without calling itself.
  const strike = services.weather.strike.bind(services.weather);
  let probes = 0;
  vi.spyOn(services.weather, 'strike').mockImplementation((method, path) => {
    // The time of a scan is over during its fifth channel.
    if (path.includes('/live/') && ++probes % 5 === 0) pass(2 * MINUTE_MS);
    return strike(method, path);
  });
  // The leading 0 makes the first scan prove that it measured something.
  const counts = [0];
  for (let scan = 0; scan < 3; scan++) {
    const { data } = await call(
      `GET /playlists/${id}/channels/health?forceRefresh=true&samplePerCategory=500`,
    );
    // Channels that were not reached must not show up as down, nor in the total.
    expect(data.up + data.slow).toBe(data.total);
    // Two minutes exceed the budget of 90 s, so a scan ends early. The next one begins with the
    // channels that have no result yet, and the total grows.
    expect(data.total).toBeGreaterThan(counts.at(-1)!);
    counts.push(data.total);
    // Passes the cool-down of 15 s before the next forced scan.
    pass(MINUTE_MS);
  }
  // Had the budget not ended the scans, they could have covered the whole list and the growth
  // would prove little.
  expect(counts.at(-1)).toBeLessThan(totalChannels);
});

it('leaves the only connection to a player, also in the middle of a scan', async () => {
  const lines = new ProviderLines();
  const services = await startServices({ store: new MemoryStore(), lines });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { viewer: 'single' }));
  const scan = `GET /playlists/${id}/channels/health?forceRefresh=true&samplePerCategory=1`;
  await call(`GET /playlists/${id}/channels/categories`);
  const first = (await call(scan)).data;
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + MINUTE_MS });
  services.weather.on('/live/', { silent: true });
  // Not awaited yet, because the player has to step in while this scan is running.
  const interrupted = call(scan);
  const line = lines.of({ id });
  // Once no connection is free for a probe, the scan holds the only one.
  await vi.waitUntil(() => line.freeFor('probe') < 1);
  line.watch();
  // The interrupted probe is not recorded, so the answer still shows the results of the first
  // scan.
  expect((await interrupted).data.results).toEqual(first.results);
  // Another category counts as another scan, so the cool-down of the first cannot answer with 429
  // here.
  expect(await call(scan.replace('samplePerCategory=1', 'category=x'))).toMatchObject({ status: 409 });
});

it.each([
  ['of an account', ['single', 'single'], 1, 409, true],
  ['of two accounts', ['single', 'demo'], undefined, 200, false],
  ['without an account', ['nobody', 'nobody'], undefined, 200, false],
])(
  'lets the streams of a list %s tell how many may play at once, whatever its link says',
  async (_, viewers, maxConnections, scanned, conflict) => {
    const services = await startServices({ store: new MemoryStore() });
    onTestFinished(() => services.close());
    // The viewers "single" and "demo" give "Arena 0" under /live/single/single/1.ts and "Arena 1"
    // under /live/demo/demo/2.ts.
    const entries = viewers.map(
      (viewer, at) =>
        `#EXTINF:-1,Arena ${at}\n${services.provider.address}/live/${viewer}/${viewer}/${at + 1}.ts\n`,
    );
    await using link = await startOddServer(`HTTP/1.1 200 OK\r\n\r\n#EXTM3U\n${entries.join('')}`);
    const { call } = await openTestAccount(services, 'ada@example.org');
    const { playlist } = (await call('POST /playlists', { name: 'Home', type: 'M3U', url: link.address }))
      .data;
    expect(playlist.maxConnections).toBe(maxConnections);

    const television = new AbortController();
    onTestFinished(() => television.abort());
    // Opens a stream of the account "single" directly at the provider, so that this connection is
    // in use during the scans.
    const picture = await fetch(`${services.provider.address}/live/single/single/1.ts`, television);
    expect(picture.status).toBe(200);
    const scan = async () => (await call(`GET /playlists/${playlist.id}/channels/health`)).status;
    expect(await scan()).toBe(scanned);
    services.weather.on('/player_api.php', { status: 502 });
    // The outcome must stay the same while the account request fails. Where the first scan
    // succeeded, this one is answered from that run, as it is not forced.
    expect(await scan()).toBe(scanned);

    const play = (device: string) =>
      call('POST /player/stream-sentrel', { playlistId: playlist.id }, { 'X-Device-Id': device });
    await play('television');
    expect((await play('phone')).data.conflict).toBe(conflict);
  },
);
