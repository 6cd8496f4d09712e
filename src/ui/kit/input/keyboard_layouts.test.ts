/*
 * Checks the rows of `keyboardRows` and the moves of `nextKey` as plain data, without drawing a
 * keyboard.
 */
import { expect, it } from 'vitest';
import { type KeyboardPage, keyboardRows, nextKey } from './keyboard_layouts.ts';

/**
 * All characters of a page in one string. Keys with an action instead of a text add nothing.
 */
const textOf = (language: string, page: KeyboardPage, isArabic = false) =>
  keyboardRows({ language, type: 'text', page, isArabic })
    .flat()
    .map((key) => ('text' in key ? key.text : ''))
    .join('');

it.each([
  ['en', 'wqxz'],
  ['fr', "azqwm'"],
  ['es', 'ñ'],
  ['pt-BR', 'ç'],
  ['pt-PT', 'ç'],
  ['ar', 'ابتثجحخدذرزسشصضطظعغفقكلمنهويءآأإئىة'],
])('the letters of %s are there', (language, letters) => {
  const shown = textOf(language, 'letters', language === 'ar');
  for (const letter of letters) expect(shown).toContain(letter);
});

it('every character of a password can be written', () => {
  const shown = textOf('en', 'letters') + textOf('en', 'symbols');
  // 33 to 126 are the visible ASCII characters. Capitals are looked up in lower case, so 65, 'A',
  // passes when 'a' is there.
  for (let code = 33; code < 127; code++) expect(shown).toContain(String.fromCharCode(code).toLowerCase());
});

it('arrows lead to the key above or below, and round the row', () => {
  const rows = keyboardRows({ language: 'en', type: 'text', page: 'letters', isArabic: false });
  // Follows the arrows one by one from a starting key, and returns the text or action of the key
  // they reach.
  const walk = (row: number, column: number, ...arrows: Parameters<typeof nextKey>[2][]) => {
    const place = arrows.reduce((at, arrow) => nextKey(rows, at, arrow), { row, column });
    const key = rows[place.row]![place.column]!;
    return 'text' in key ? key.text : key.action;
  };
  expect(walk(1, 0, 'left')).toBe('p');
  // The first 'up' reaches the top row, and the second stays there.
  expect(walk(1, 0, 'up', 'up')).toBe('1');
  expect(walk(1, 5, 'down', 'down', 'down')).toBe('space');
  expect(walk(1, 9, 'down', 'down')).toBe('backspace');
  expect(walk(4, 0, 'down')).toBe('symbols');
});

it('the key between the alphabets stays in its place', () => {
  const places = [true, false].map((isArabic) =>
    keyboardRows({ language: 'ar', type: 'text', page: 'letters', isArabic })
      .at(-1)!
      .findIndex((key) => 'action' in key && key.action === 'alphabet'),
  );
  // With equal places, pressing the key again switches back without moving first.
  expect(places[0]).toBe(places[1]);
});
