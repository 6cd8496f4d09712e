/*
 * Tries pairs of an Arabic and a Latin name, with the Latin one in the middle of a longer text.
 */
import { expect, it } from 'vitest';
import { latinPatternOf } from './arabic_sounds.ts';

it.each([
  ['توم كروز', 'tom cruise', true],
  ['توم هانكس', 'tom hanks', true],
  ['براد بيت', 'brad pitt', true],
  ['ليوناردو دي كابريو', 'leonardo dicaprio', true],
  ['كريستوفر نولان', 'christopher nolan', true],
  ['جوني ديب', 'johnny depp', true],
  ['تايتانيك', 'titanic', true],
  ['توم كروز', 'tom hanks', false],
  ['توم', 'tom', false], // too short
  ['tom cruise', 'tom cruise', false],
])('finds "%s" in "%s": %s', (arabic, latin, isFound) => {
  // No pattern counts as not found, as for "توم", which has only two consonants with a sound.
  const pattern = latinPatternOf(arabic);
  expect(!!pattern && new RegExp(pattern).test(`with ${latin} and others`)).toBe(isFound);
});
