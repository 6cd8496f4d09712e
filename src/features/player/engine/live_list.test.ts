import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startProvider } from '#local-services/provider/index.ts';
import { engineOptions } from './engine_options.ts';

it('plays on when the live list is sent without its length', async () => {
  const [host, provider] = await Promise.all([createTestPlatform(), startProvider({})]);
  const server = createServer(async ({ url }, response) => {
    const answer = await fetch(provider.address + url);
    // Without a length, only the end of the connection tells where the list ends.
    response.write(Buffer.from(await answer.arrayBuffer()));
    response.end();
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const { port } = server.address() as AddressInfo;
  const device = { isTvDevice: false, performanceTier: 'high' } as const;
  let [seconds, waits] = [0, 0];
  const player = host.createPlayer(
    (event) => {
      if (event.kind === 'position') seconds = event.seconds;
      if (event.kind === 'buffering' && event.value) waits++;
    },
    { ...Object.fromEntries(engineOptions({ isLive: true, device })), ao: 'null' },
  );
  await player.open({ address: `http://127.0.0.1:${port}/live/demo/demo/3.m3u8` });
  await vi.waitFor(() => expect(seconds).toBeGreaterThan(12), 60_000);
  // The opening, and a busy machine may be late once.
  expect(waits).toBeLessThanOrEqual(2);
  await player.close();
  server.close();
  await Promise.all([host.dispose(), provider.close()]);
});
