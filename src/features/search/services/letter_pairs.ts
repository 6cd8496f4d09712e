const BLANK = 32;

/**
 * Notes which letters follow each other in a text, with the beginnings of its words, in 64
 * bits. Several pairs share a bit: a label that lacks a bit of a query cannot match it, while
 * one that has them all only may.
 */
export function noteLetterPairs(
  bits: Uint32Array,
  at: number,
  text: string,
  before: typeof BLANK | null = BLANK,
) {
  let last: number | null = before;
  for (let i = 0; i < text.length; i++) {
    const letter = Math.max(text.charCodeAt(i), BLANK);
    if (last !== null && letter !== BLANK) {
      const bit = Math.imul(last * 31 + letter, 0x9e3779b1) >>> 26;
      bits[at + (bit >> 5)]! |= 1 << (bit & 31);
    }
    last = letter;
  }
}

/** The pairs of every label that matches these words. Up to two letters match only where a word begins. */
export function letterPairsOf(words: readonly string[]) {
  const bits = new Uint32Array(2);
  for (const word of words) noteLetterPairs(bits, 0, word, word.length < 3 ? BLANK : null);
  return bits;
}
