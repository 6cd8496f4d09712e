import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useKeptOrder } from './use_kept_order.ts';

/** A letter may be listed as a capital later. */
const copyKeysOf = (letter: string) => [letter.toLowerCase(), letter.toUpperCase()];
const Letters = ({ letters, choice }: { letters: string; choice: string }) =>
  useKeptOrder([...letters], { keyOf: (letter) => letter, choice, copyKeysOf }).join('');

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
