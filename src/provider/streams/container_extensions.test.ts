import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Provider, startProvider } from '#local-services/provider/index.ts';
import { ContainerExtensions } from './container_extensions.ts';

let provider: Provider;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeEach(async () => {
  [provider, platform] = await Promise.all([startProvider({ entries: 600 }), createTestPlatform()]);
});
afterEach(() => Promise.all([provider.close(), platform.dispose()]));

const film = (extension: string, account = 'demo') =>
  `${provider.address}/movie/${account}/${account}/1000001.${extension}`;

/** What a new start of the application knows. */
const restart = (playlistId = 'home', now = Date.now) =>
  new ContainerExtensions({ platform, playlistId: () => playlistId, now });

it.each([
  ['is not found', { status: 404 }],
  ['is empty', { status: 200, body: '' }],
])('finds the file that is there when the listed one %s, and remembers it', async (_, storm) => {
  provider.weather.on('.avi', storm);
  provider.weather.on('.mkv', storm);
  expect(await restart().probe(film('avi'))).toBe(film('mp4'));

  // Known from now on, without a question, for as long as this playlist lists the wrong one.
  provider.weather.on('/movie/', { status: 404 });
  expect(await restart().probe(film('avi'))).toBe(film('mp4'));
  expect(await restart().probe(film('mkv'))).toBe(film('mkv'));
  expect(await restart('holiday').probe(film('avi'))).toBe(film('avi'));
  const muchLater = restart('home', () => Date.now() + 31 * 24 * 3_600_000);
  expect(await muchLater.probe(film('avi'))).toBe(film('avi'));
});

it('asks again when the file that was there has failed, and after a sign-out', async () => {
  provider.weather.on('.avi', { status: 404 });
  provider.weather.on('.mkv', { status: 404 });
  const extensions = restart();
  expect(await extensions.probe(film('avi'))).toBe(film('mp4'));
  provider.weather.clear();
  provider.weather.on('.mp4', { status: 404 });
  expect(await extensions.probe(film('avi'))).toBe(film('mp4'));
  extensions.forget(film('mp4'));
  expect(await extensions.probe(film('avi'))).toBe(film('avi'));

  provider.weather.on('.avi', { status: 404 });
  expect(await extensions.probe(film('avi'))).toBe(film('avi'));
  extensions.erase();
  expect(await extensions.probe(film('avi'))).toBe(film('mkv'));
});

it('guesses without a question, and begins with the ending that was right for the last file', async () => {
  provider.weather.on('.avi', { status: 404 });
  const extensions = restart();
  expect(extensions.guess(film('avi'))).toBe(film('avi'));
  expect(await extensions.probe(film('avi'))).toBe(film('mkv'));
  const next = film('avi').replace('1000001', '1000002');
  const found = film('mkv').replace('1000001', '1000002');
  expect([extensions.guess(film('avi')), extensions.guess(next)]).toEqual([film('mkv'), found]);
  expect(restart('holiday').guess(next)).toBe(next);
  const requests = vi.spyOn(platform.http, 'request');
  expect(await extensions.probe(next)).toBe(found);
  expect(requests).toHaveBeenCalledOnce();
});

it.each([401, 429, 458])(
  'does not ask on after a refusal with %i, which is about the account',
  async (status) => {
    provider.weather.on('/movie/', { status });
    const requests = vi.spyOn(platform.http, 'request');
    expect(await restart().probe(film('avi'))).toBe(film('avi'));
    expect(requests).toHaveBeenCalledOnce();
  },
);

it('tries the address without an ending last', async () => {
  const bare = film('').slice(0, -1);
  for (const ending of ['.avi', '.mkv', '.mp4', '.ts']) provider.weather.on(ending, { status: 404 });
  expect(await restart().probe(film('mkv'))).toBe(bare);
  provider.weather.clear();
  const extensions = restart();
  expect(await extensions.probe(film('mkv'))).toBe(bare);
  extensions.forget(bare);
  expect(await extensions.probe(film('mkv'))).toBe(film('mkv'));
});

it('leaves an address as it is in any doubt', async () => {
  const extensions = restart();
  expect(await extensions.probe(film('mkv'))).toBe(film('mkv'));
  provider.weather.on('/movie/', { reset: true });
  for (const address of [film('mkv', 'x'), film('m3u8'), 'rtmp://tv.example/a/b.mkv', 'b.mkv', ''])
    expect(await extensions.probe(address)).toBe(address);
});
