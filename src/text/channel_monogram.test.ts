/*
 * Checks the short text and the colour that stand in for a channel's logo, and which texts get
 * wrapped as left-to-right inside Arabic ones.
 */
import { expect, it } from 'vitest';
import { channelMonogram, monogramColor } from './channel_monogram.ts';
import { isolateLtr } from './isolate_ltr.ts';

// A number at the end survives the shortening, as in "Franc 2", while "EUROSPORTHD" is simply cut
// after seven letters.
it.each([
  ['TF1', 'TF1'],
  ['|FR| CANAL+ SPORT 360', 'CANAL 360'],
  ['BEIN SPORTS MAX FHD', 'BEIN MA'],
  ['EUROSPORTHD', 'EUROSPO'],
  ['FR: France 2 HD', 'Franc 2'],
  ['4K HD', '4K HD'],
])('writes "%s" as "%s" where its logo should be', (name, monogram) => {
  expect(channelMonogram({ name })).toBe(monogram);
});

it('gives all qualities of a channel one colour', () => {
  expect(monogramColor({ name: '' })).toBe('#1f4fbf');
  expect(monogramColor({ name: 'Arena One 4K' })).toBe(monogramColor({ name: 'Arena One HD' }));
  // Longer than what a number holds exactly.
  expect(monogramColor({ name: 'A channel with a very long name' })).toMatch(/^#/);
});

it.each([
  ['24', true],
  ['(Arena) 2', true],
  ['الجزيرة HD', false],
  ['- الجزيرة', false],
  ['—', false],
  ['\u2066Arena\u2069', false],
])('keeps "%s" together in Arabic texts: %s', (text, isIsolated) => {
  // U+2066 opens the isolated run and U+2069 closes it; text that already has both must come back
  // unchanged.
  expect(isolateLtr(text)).toBe(isIsolated ? `\u2066${text}\u2069` : text);
});
