/*
 * Checks where titles are cut before a subtitle, and which give null.
 */
import { expect, it } from 'vitest';
import { mainTitleOf } from './main_title.ts';

// ": Dune" matches at offset 0, which would leave an empty title, so null.
it.each([
  ['Dune: Part One', 'Dune'],
  ['Dune Part One', 'Dune'],
  ['F9 The Fast Saga', 'F9'],
  ['Mission: Impossible', 'Mission'],
  ['Star Wars – Episode IV', 'Star Wars'],
  ['12 Years a Slave', null],
  ['It Comes at Night', null],
  ['Spider-Man', null],
  [': Dune', null],
])('finds the main title of "%s"', (title, main) => expect(mainTitleOf(title)).toBe(main));
