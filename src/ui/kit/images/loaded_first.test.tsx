import { expect, it, vi } from 'vitest';
import type { DeviceRecord } from '#core/device_facts.ts';
import { loadedFirst } from './loaded_first.ts';
import { decodedImageLimits, NetworkImages } from './network_images.ts';

const size = { width: 120, height: 180 };

it.each([
  // the titles, how many are asked for, and their order afterwards
  ['gone, a, slow, -, b', 9, 'a, b, slow, gone, -'],
  ['gone/wide, a', 9, 'gone/wide, a'], // a tile takes the wide picture in place of a poster that is gone
  ['-, gone, a, b', 2, 'a, b, -, gone'], // a title that names no picture is not asked for
  ['gone, slow', 9, 'slow, gone'],
])('puts the titles of "%s" in order', async (names, count, expected) => {
  vi.useFakeTimers();
  const prepareImage = (address: string) =>
    address === 'slow' ? new Promise<null>(() => {}) : Promise.resolve(address === 'gone' ? null : address);
  const device = { isTvDevice: false, performanceTier: 'high' } as DeviceRecord;
  const images = new NetworkImages({ prepareImage }, decodedImageLimits(device));
  const titles = names.split(', ').map((name) => {
    const [posterUrl = null, backdropUrl = null] = name === '-' ? [] : name.split('/');
    return { name, posterUrl, backdropUrl };
  });
  const ordered = loadedFirst({ images, device }, titles, { count, withinMs: 600, size });
  await vi.advanceTimersByTimeAsync(600);
  expect((await ordered).map(({ name }) => name).join(', ')).toBe(expected);
});
