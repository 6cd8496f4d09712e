import { expect, it, onTestFinished, vi } from 'vitest';
import { ProviderLines } from '#host/requests/provider_line.ts';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';

it('keeps what it has measured when a viewer leaves during a later scan', async () => {
  const services = await startServices({ store: new MemoryStore(), provider: { entries: 600 } });
  onTestFinished(() => services.close());
  const { call, token } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { type: 'M3U' }));
  const scan = `/playlists/${id}/channels/health?forceRefresh=true&samplePerCategory=1`;
  const { total, up, slow } = (await call(`GET ${scan}`)).data;
  expect(up + slow).toBe(total);

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  services.weather.on('/demo/demo/', { silent: true });
  const headers = { Authorization: `Bearer ${token}` };
  const signal = AbortSignal.timeout(200);
  await fetch(`${services.settings.KORVELLO_API_URL}/api${scan}`, { headers, signal }).catch(() => {});
  // The next scan waits for the end of that one.
  services.weather.clear();
  const [channel] = (await call(`GET /playlists/${id}/channels/search?q=hd`)).data.results;
  await call(`GET /playlists/${id}/channels/${channel.index}/health`);
  const { globalSummary } = (await call(`GET /playlists/${id}/channels/categories`)).data;
  expect(globalSummary.total).toBeGreaterThanOrEqual(total);
});

it('leaves the only connection to a player, also in the middle of a scan', async () => {
  const lines = new ProviderLines();
  const services = await startServices({ store: new MemoryStore(), lines });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { viewer: 'single' }));
  const scan = `GET /playlists/${id}/channels/health?forceRefresh=true&samplePerCategory=1`;
  await call(`GET /playlists/${id}/channels/categories`);
  services.weather.on('/live/', { silent: true });
  const interrupted = call(scan);
  const line = lines.of({ id });
  await vi.waitUntil(() => line.freeFor('probe') < 1);
  line.watch();
  const { up, unknown, total } = (await interrupted).data;
  expect([up, unknown]).toEqual([0, total]);
  expect(await call(scan.replace('samplePerCategory=1', 'category=x'))).toMatchObject({ status: 409 });
});
