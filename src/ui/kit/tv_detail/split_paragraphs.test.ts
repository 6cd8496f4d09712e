/*
 * Checks how text is cut and joined into blocks, by the lengths of the blocks alone.
 */
import { expect, it } from 'vitest';
import { splitParagraphs } from './split_paragraphs.ts';

/**
 * Each length includes the full stop. With the space between them, 160 and 159 make exactly 320
 * and stay together, while 160 and 160 would make 321.
 */
const sentences = (...lengths: number[]) => lengths.map((length) => `${'a'.repeat(length - 1)}.`).join(' ');
it.each([
  [' One.\n\n\nTwo. \n', [4, 4]],
  [sentences(160, 159), [320]],
  [sentences(160, 160), [160, 160]],
  [sentences(100, 100, 100, 100), [302, 100]],
  [sentences(700), [700]],
])('cuts text %# into blocks', (text, lengths) => {
  expect(splitParagraphs(text).map(({ length }) => length)).toEqual(lengths);
});
