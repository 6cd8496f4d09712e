import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startProvider } from '#local-services/provider/index.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage } from '../testing/test_page.ts';

/** Real players need Node, and the page a few names of the browser. */
beforeEach(() => {
  vi.stubGlobal('document', { visibilityState: 'hidden', addEventListener() {}, removeEventListener() {} });
  vi.stubGlobal('cancelAnimationFrame', () => {});
});

it('plays a channel that its server starts when somebody asks, and sends nothing for the first 3 s', async () => {
  const [host, provider] = await Promise.all([createTestPlatform(), startProvider({})]);
  let askedAt: number | null = null;
  const server = createServer((_, response) => {
    askedAt ??= performance.now();
    const location = `${provider.address}/live/demo/demo/1.ts`;
    if (performance.now() - askedAt < 3000) response.writeHead(200, { 'content-type': 'video/mp2t' }).end();
    else response.writeHead(302, { location }).end();
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(async () => {
    server.close();
    await Promise.all([host.dispose(), provider.close()]);
  });
  const { page } = await openTestPage({
    launch: { kind: 'channel', streamUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}/1.ts` },
    services: {
      platform: {
        http: host.http,
        createPlayer: (...[onEvent, options]: Parameters<typeof host.createPlayer>) =>
          host.createPlayer(onEvent, { ...options, ao: 'null' }),
      },
    } as unknown as PlayerServices,
  });
  const causes = new Set<string>();
  page.subscribe(() => causes.add(page.view.errorMessage ?? ''));
  await vi.waitFor(() => expect(page.engine.state.positionSeconds).toBeGreaterThan(1));
  expect([...causes].filter((cause) => cause.includes('cause'))).toEqual([]);
});
