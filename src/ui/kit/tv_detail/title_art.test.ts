/*
 * Checks the initials of names with odd separators, accents or a single letter, and the stable
 * choice of a palette.
 */
import { expect, it } from 'vitest';
import { personInitials, titleArtPalette } from './title_art.ts';

it.each([
  [' - ', ''],
  ['zendaya', 'ZE'],
  ['q', 'Q'],
  ['Jean-Luc', 'JL'],
  ['élodie de la Tour', 'ÉT'],
])('gives "%s" the initials "%s"', (name, initials) => expect(personInitials(name)).toBe(initials));

// `a` has the character code 97, and 97 % 9 = 7 selects the eighth palette.
it('picks the colours of a missing poster by its title', () => {
  expect(['', 'a'].map((title) => titleArtPalette(title)[0])).toEqual(['#B23A2E', '#4C7396']);
});
