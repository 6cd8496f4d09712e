/*
 * Checks the text and the colour that stand in for a missing logo, from the channel's name alone.
 */
import { expect, it } from 'vitest';
import { channelMonogram, monogramColor } from './monogram.ts';

it.each([
  ['TF1', 'TF1'],
  ['FR: France 2 HD', 'France 2'],
  ['|FR| CANAL+ SPORT 360', 'CS 360'],
  ['Sky Football FHD', 'SF'],
  ['Discovery Channel +1', 'DC +1'],
  ['EUROSPORT', 'E'],
  ['4K HD', '4K'],
  ['Матч Премьер', 'МП'],
])('writes "%s" as "%s" where its logo should be', (name, monogram) => {
  expect(channelMonogram({ name })).toBe(monogram);
});

it('gives all qualities of a channel one colour', () => {
  // An empty name leaves the hash at 0, which picks the first colour.
  expect(monogramColor({ name: '' })).toBe('#1f4fbf');
  // The key drops "4K" and "HD", so both names hash "arena one".
  expect(monogramColor({ name: 'Arena One 4K' })).toBe(monogramColor({ name: 'Arena One HD' }));
  // Longer than what a number holds exactly.
  expect(monogramColor({ name: 'A channel with a very long name' })).toMatch(/^#/);
});
