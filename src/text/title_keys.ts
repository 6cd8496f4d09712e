import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { withoutMarkWords } from './name_marks.ts';
import { comparableWords, foldAccents } from './plain_letters.ts';
import { readTitleName } from './title_names.ts';

const PUNCTUATION: Readonly<Record<string, string>> = {
  ...{ '‘': "'", '’': "'", '“': '"', '”': '"', '–': '-', '—': '-', '…': '...' },
};

/** Converts to plain ASCII. Returns null when nothing is left. */
export function foldToAscii(text: string) {
  const folded = foldAccents(text)
    .replace(/[‘’“”–—…]/g, (mark) => PUNCTUATION[mark]!)
    .replace(/\s/g, ' ')
    .replace(/[^ -~]/g, '');
  return folded.replace(BLANK_RUNS, ' ').trim() || null;
}

const NUMERALS: Readonly<Record<string, string>> = {
  ...{ i: '1', ii: '2', iii: '3', iv: '4', v: '5', vi: '6', vii: '7', viii: '8', ix: '9' },
  ...{ one: '1', two: '2', three: '3', four: '4', five: '5' },
};

/** The loosest key of a title: no marks, years, articles or punctuation, "Rocky V" equals "Rocky 5". */
export function titleMatchKey(text: string | null | undefined) {
  if (!text) return '';
  return comparableWords(readTitleName(text).title)
    .replace(/\b(?:19|20)\d{2}\b/g, ' ')
    .replace(
      /(?<![\p{L}\p{N}])(?:les?|la|l|the|an?|une?|una|el|los|las|du|des?|of|and|et)(?![\p{L}\p{N}])/gu,
      ' ',
    )
    .replace(/(?<![\p{L}\p{N}])(?:i{1,3}|i?v|vi{1,3}|ix)(?![\p{L}\p{N}])/gu, (numeral) => NUMERALS[numeral]!)
    .replace(/(?<=\b(?:part|chapter) )(?:one|two|three|four|five)\b/g, (numeral) => NUMERALS[numeral]!)
    .replace(BLANK_RUNS, ' ')
    .trim();
}

/** A key that keeps letters of every script, articles and numerals. */
export const foldedTitleKey = (text: string | null | undefined) =>
  text ? comparableWords(readTitleName(text).title) : '';

const joined = (words: string) => words.replaceAll(' ', '');

/**
 * The key of the catalogue's index, in one word, so that "Spiderman" is "Spider-Man". Titles such as "1917" have no match
 * key and use the folded one.
 */
export const titleLookupKey = (text: string | null | undefined) =>
  joined(titleMatchKey(text) || foldedTitleKey(text));

/** Equal TMDB ids decide where both are known, else the titles. */
export function isSameTitle(a: string, b: string, tmdbA?: number | null, tmdbB?: number | null) {
  if (tmdbA && tmdbB && tmdbA > 0 && tmdbB > 0) return tmdbA === tmdbB;
  const [keyA, keyB] = [joined(titleMatchKey(a)), joined(titleMatchKey(b))];
  if (keyA && keyB) return keyA === keyB;
  return foldedTitleKey(b) !== '' && foldedTitleKey(a) === foldedTitleKey(b);
}

/**
 * Whether a name saved for a stream can be that stream's title. Earlier versions took brackets and every word that may be
 * a mark out of a title, and saved "The French Dispatch" as "The Dispatch".
 */
export function isSavedTitle(saved: string, title: string) {
  if (isSameTitle(saved, title)) return true;
  const wordsOf = (name: string) => withoutMarkWords(comparableWords(replaceGroups(name, '()', ' ')));
  const words = wordsOf(saved);
  return words !== '' && words === wordsOf(title);
}

/** What screens show of a name that may still have marks. */
export { shownTitle as cleanDisplayTitle, shownTitle as versionDisplayTitle } from './title_names.ts';
