import { afterAll, beforeAll, expect, it } from 'vitest';
import { type AskOptions, askWhole } from '#core/net/whole_answer.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { openTestAccount } from '#local-services/testing.ts';
import { BackendStreamService } from './backend_streams.ts';

let services: Services;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeAll(async () => {
  [services, platform] = await Promise.all([
    startServices({ store: new MemoryStore(), provider: { entries: 600 } }),
    createTestPlatform(),
  ]);
});
afterAll(() => Promise.all([services.close(), platform.dispose()]));

it('gets addresses of the playlist in use that play', async () => {
  const { settings } = services;
  const { token, call } = await openTestAccount(services, 'ada@example.org');
  const get = (path: string, options?: AskOptions) => {
    const headers: [string, string][] = [['Authorization', `Bearer ${token}`]];
    const address = `${settings.KORVELLO_API_URL}/api${path}`;
    return askWhole(platform.http, { address, headers }, options);
  };
  const backend = new BackendStreamService({ get });
  await expect(backend.liveStreamUrl(2)).rejects.toMatchObject({ name: 'Failure' });

  const login = { username: settings.KORVELLO_DEMO_USER, password: settings.KORVELLO_DEMO_PASSWORD };
  const source = { name: 'Demo', type: 'XTREAM', url: settings.KORVELLO_DEMO_ADDRESS, ...login };
  const { playlist } = (await call('POST /playlists', source)).data;
  await call(`PUT /playlists/${playlist.id}/set-active`);
  const catchUp = await backend.timeshiftUrl(2, 60, '2026-05-01:20-00');
  expect(decodeURIComponent(catchUp!)).toContain('/60/2026-05-01:20-00/2.ts');
  for (const address of [await backend.liveStreamUrl(2), await backend.filmStreamUrl(1_000_001, 'mp4')]) {
    const { status } = await askWhole(platform.http, { address: address!, maxBytes: 100 });
    expect(status).toBe(200);
  }
  expect(await backend.episodeStreamUrl(2_000_001, 'mkv')).toMatch(/\/2000001\.mkv$/);
});
