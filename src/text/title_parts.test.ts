/*
 * Checks how a title splits into a part number and the series name that its films share. Each name
 * passes through readTitleName first, because a release year left in the title, as in "Dune 2021
 * 4K", would be taken for the number.
 */
import { expect, it } from 'vitest';
import { readTitleName } from './title_names.ts';
import { readTitlePart } from './title_parts.ts';

// "Twelve" is at index 10 of NUMBER_WORDS, which starts with "two", so 10 + 2 gives 12.
it.each([
  ['Rocky', null, 'rocky'],
  ['FR - Rocky II (1979) FHD', 2, 'rocky'],
  ['Terminator 2: Judgment Day', 2, 'terminator'],
  ['Dune: Part Two 4K', 2, 'dune'],
  ['Kill Bill - Vol. 1', 1, 'kill bill'],
  ['Mission: Impossible 2', 2, 'mission impossible'],
  ['Star Wars: Episode I The Phantom Menace', 1, 'star wars'],
  ['Alien³', 3, 'alien'],
  ['Saw X', 10, 'saw'],
  ['Toy Story 2 3D', 2, 'toy story'],
  ["Ocean's Twelve", 12, 'ocean s'],
  ['Dune : Deuxième partie', 2, 'dune'],
  ['Duna: Parte dos', 2, 'duna'],
  ['كثيب: الجزء الثاني', 2, 'كثيب'],
  ['ولاد رزق ٣: القاضية', 3, 'ولاد رزق'],
  ['Blade Runner 2049 (2017)', 2049, 'blade runner'],
  ['Death Race 2000 (1975)', 2000, 'death race'],
  ['Dune 2021 4K', null, 'dune'],
  ['10 Things I Hate About You', 10, ''],
  ['I, Robot', null, 'robot'],
])('reads which part "%s" is', (name, number, series) => {
  expect(readTitlePart(readTitleName(name))).toEqual({ number, series });
});
