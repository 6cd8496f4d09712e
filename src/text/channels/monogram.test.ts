import { expect, it } from 'vitest';
import { channelMonogram, monogramColor } from './monogram.ts';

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
