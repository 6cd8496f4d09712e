import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { SeenItems } from './seen_items.ts';
import { useKeptOrder } from './use_kept_order.ts';

/** A letter may be listed as a capital later. */
const copyKeysOf = (letter: string) => [letter.toLowerCase(), letter.toUpperCase()];
const Letters = ({ letters, choice, seen }: { letters: string; choice: string; seen?: SeenItems }) =>
  useKeptOrder([...letters], { keyOf: (letter) => letter, choice, copyKeysOf, ...(seen && { seen }) }).join(
    '',
  );

it('keeps the order on screen until the viewer chooses another', () => {
  const { container, rerender } = render(<Letters letters="bdf" choice="name" />);
  const shown = (letters: string, choice = 'name') => {
    rerender(<Letters letters={letters} choice={choice} />);
    return container.textContent;
  };
  expect(shown('abcdf')).toBe('bdfac');
  expect(shown('abcdefg')).toBe('bdfaceg');
  expect(shown('abcefg')).toBe('bfaceg');
  expect(shown('ABcefgh')).toBe('bfacegh');
  expect(shown('gfecba', 'newest')).toBe('gfecba');
  expect(shown('abcefg')).toBe('abcefg');
});

it('keeps only what the viewer has seen, once they have moved', () => {
  const seen = new SeenItems();
  const { container, rerender } = render(<Letters letters="bdfh" choice="name" seen={seen} />);
  const shown = (letters: string, choice = 'name') => {
    rerender(<Letters letters={letters} choice={choice} seen={seen} />);
    return container.textContent;
  };
  seen.show(0, 1);
  expect(shown('abdfh')).toBe('abdfh');
  seen.move();
  expect(shown('abcdefh')).toBe('abcdefh');
  seen.show(1, 3);
  seen.show(0, 1);
  expect(shown('0abcdefgh')).toBe('abcd0efgh');
  expect(shown('hgfe', 'newest')).toBe('hgfe');
  expect(shown('ihgfe', 'newest')).toBe('ihgfe');
});
