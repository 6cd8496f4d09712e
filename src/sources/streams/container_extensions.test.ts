/*
 * Probes film addresses at a local provider whose answers are spoiled by path. Each test gets a
 * new provider and platform, so neither spoiled answers nor remembered extensions reach the next
 * one.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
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

it.each([
  ['is not found', { status: 404 }],
  ['is empty', { status: 200, body: '' }],
])('finds the file that is there when the listed one %s, and remembers it', async (_, storm) => {
  // After the listed avi the probe tries mkv and then mp4, so spoiling both makes mp4 the first
  // hit.
  provider.weather.on('.avi', storm);
  provider.weather.on('.mkv', storm);
  expect(await new ContainerExtensions(platform).probe(film('avi'))).toBe(film('mp4'));

  // Known from now on, for every account and after a restart, without a question.
  provider.weather.on('/movie/', { status: 404 });
  // A new instance has only the stored preferences to go by. Every film now answers 404, so mp4
  // can only come from there.
  const later = new ContainerExtensions(platform);
  expect(await later.probe(film('mkv', 'single'))).toBe(film('mp4', 'single'));
  // 31 days exceed the 30 that an entry is kept; the probe asks again, finds nothing and returns
  // the address unchanged.
  const muchLater = new ContainerExtensions(platform, () => Date.now() + 31 * 24 * 3_600_000);
  expect(await muchLater.probe(film('mkv'))).toBe(film('mkv'));
});

it('leaves an address as it is in any doubt', async () => {
  const extensions = new ContainerExtensions(platform);
  expect(await extensions.probe(film('mkv'))).toBe(film('mkv'));
  provider.weather.on('/movie/', { reset: true });
  for (const address of [film('mkv', 'x'), film('m3u8'), 'rtmp://tv.example/a/b.mkv', 'b.mkv', ''])
    expect(await extensions.probe(address)).toBe(address);
});
