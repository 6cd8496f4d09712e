/** Arabic writes "the", "and", "for" and "with" together with the word that follows. */
const ARABIC_PREFIXES = 'و?(?:ال|لل|بال|[بلك])?';

/**
 * A pattern for texts of `comparableWords`, made of the beginnings of words between blanks: "pirat" finds "pirates" and
 * "piratas". "_" stands for a blank, and behind "." nothing may follow: "war." finds no "warm". The whole word matches,
 * so that it can be cut out.
 */
export function wordsBeginningWith(beginnings: string) {
  const any = longestFirst(beginnings)
    .map((each) => each.replaceAll('.', '(?!\\S)'))
    .join('|');
  return new RegExp(`(?<!\\S)${ARABIC_PREFIXES}(?:${any})\\S*`);
}

/** A pattern matches the first of its alternatives, so that phrases of several words have to come before single ones. */
export const longestFirst = (phrases: string) =>
  phrases
    .trim()
    .split(/\s+/)
    .map((phrase) => phrase.replaceAll('_', ' '))
    .sort((one, other) => other.split(' ').length - one.split(' ').length);
