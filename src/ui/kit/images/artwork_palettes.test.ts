/*
 * Checks the palette cache against a fake extractor and preferences held in memory, then the
 * choice of colours on handmade pixels. The first test is one continuous story: its later steps
 * rely on what the earlier ones cached and on the running count of extractor calls.
 */
import { expect, it, vi } from 'vitest';
import { ArtworkPalettes } from './artwork_palettes.ts';
import { paletteOf } from './extract_palette.ts';

function createPreferences(stored?: string) {
  const values = new Map(stored === undefined ? [] : [['palette_cache_v1', stored]]);
  return {
    getText: (key: string) => values.get(key),
    set: async (key: string, text: unknown) => void values.set(key, String(text)),
  };
}
const RED = { dominant: '#cc2222', vibrant: null };

it('finds the colours of a picture once, one picture at a time', async () => {
  let running = 0;
  const extract = vi.fn(async (address: string) => {
    // A second extraction that began before the first ended would raise this to 2. The `await`
    // below leaves room for such an overlap.
    expect(++running).toBe(1);
    await Promise.resolve();
    running--;
    return address.includes('red') ? RED : null;
  });
  // Stored text that is not valid JSON has to count as an empty cache.
  const preferences = createPreferences('{ broken');
  const palettes = new ArtworkPalettes(preferences, extract);
  const find = (...addresses: string[]) =>
    Promise.all(addresses.map((address) => palettes.paletteFor(address)));
  // Four requests cost two extractions: the repeated 'red' needs none of its own, and the empty
  // address returns before the extractor is reached.
  expect(await find('red', 'red', 'gone', '')).toEqual([RED, RED, null, null]);
  expect(extract).toHaveBeenCalledTimes(2);
  await find('red', 'gone'); // what was not found may be there now
  expect(extract).toHaveBeenCalledTimes(3);

  // The new instance shares only the preferences, so an unchanged call count shows that the
  // palette came from the stored text.
  const restarted = new ArtworkPalettes(preferences, extract);
  expect(await restarted.paletteFor('red')).toEqual(RED);
  expect(extract).toHaveBeenCalledTimes(3);
  expect(preferences.getText('palette_cache_v1')).not.toContain('red');
});

it.each([
  [
    'the most common colour',
    [
      ['#202020', 5],
      ['#d03030', 3],
    ],
    '#202020',
    '#d03030',
  ],
  [
    'nothing vibrant among pale and dark ones',
    [
      ['#f5e0e0', 5],
      ['#300000', 3],
    ],
    '#f5e0e0',
    null,
  ],
  ['nothing of an empty picture', [], null, null],
] as const)('takes %s', (_, colours, dominant, vibrant) => {
  // Each colour becomes opaque RGBA pixels: '#d03030' with a count of 3 gives 208, 48, 48, 255
  // three times.
  const pixels = colours.flatMap(([colour, count]) =>
    Array.from({ length: count }, () => [
      ...[1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16)),
      255,
    ]),
  );
  // The added pixel is fully transparent and must not count, or the empty picture would have a
  // dominant colour.
  expect(paletteOf(new Uint8ClampedArray([...pixels.flat(), 0, 0, 0, 0]))).toEqual({ dominant, vibrant });
});
