import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { mainTitleOf } from './main_title.ts';
import { withoutMarkWords } from './name_marks.ts';
import { withPlainParts } from './part_words.ts';
import { comparableLetters, comparableWords, foldAccents } from './plain_letters.ts';
import { readTitleName } from './title_names.ts';

const PUNCTUATION: Readonly<Record<string, string>> = {
  '‘': "'",
  '’': "'",
  '“': '"',
  '”': '"',
  '–': '-',
  '—': '-',
  '…': '...',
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
  i: '1',
  ii: '2',
  iii: '3',
  iv: '4',
  v: '5',
  vi: '6',
  vii: '7',
  viii: '8',
  ix: '9',
  one: '1',
  two: '2',
  three: '3',
  four: '4',
  five: '5',
};

/** The loosest key of a title: no marks, years, articles or punctuation, "Rocky V" equals "Rocky 5". */
export function titleMatchKey(text: string | null | undefined) {
  if (!text) return '';
  return comparableWords(readTitleName(text).title)
    .replace(/\b(?:19|20)\d{2}\b/g, ' ')
    .replace(
      // "La La Land" is another film than "Land".
      /(?<![\p{L}\p{N}])(?:les?|la(?! la )|l|the|an?|une?|una|el|los|las|du|des?|of|and|et)(?![\p{L}\p{N}])/gu,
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
 * The key of the catalogue's index, in one word, so that "Spiderman" is "Spider-Man", and in whichever language it says
 * "Chapter 4". Titles such as "1917" have no match key and use the folded one.
 */
export const titleLookupKey = (text: string | null | undefined) =>
  joined(withPlainParts(titleMatchKey(text) || foldedTitleKey(text)));

/** The same with what stands in brackets: "matrixreloaded" for "Matrix (Reloaded)". */
export const wholeTitleKey = (text: string | null | undefined) => titleLookupKey(text?.replace(/[()]/g, ' '));

/**
 * All keys under which the catalogue's index finds each title. The second key is empty for a title without a
 * subtitle, the third for one without brackets.
 */
export const indexKeysOf = (titles: readonly string[]) => ({
  keys: titles.map(titleLookupKey),
  mainKeys: titles.map((title) => titleLookupKey(mainTitleOf(title))),
  wholeKeys: titles.map((title) => (title.includes('(') ? wholeTitleKey(title) : '')),
});

/**
 * The keys of a provider's name for lists without ids of film data: entries that share one are the same title,
 * unless their years tell them apart. Only names with a year have the second key, without articles, because
 * "The Avengers" of 2012 is "Avengers" of 2012, but "Batman" is not "The Batman".
 */
export function listedNameKeys(name: string) {
  const { title, season, country, addition, year } = readTitleName(name);
  const rest = [season, country, addition && comparableLetters(addition)];
  const key = JSON.stringify([comparableLetters(title) || title, ...rest]);
  return year === null ? [key] : [key, JSON.stringify([titleLookupKey(title), ...rest, year])];
}

/**
 * Whether what a provider adds in brackets is only another name of the title, one of whose `wholeTitleKey`s
 * has it: "La Casa de Papel" behind "Money Heist". "Reloaded" behind "Matrix" makes it another film.
 */
export function isOtherName(addition: string | null, keys: readonly string[]) {
  if (addition === null) return true;
  const added = titleLookupKey(addition);
  return keys.some((key) => key.includes(added));
}

/** Says less than `same_title.ts`, which also compares what else is known of two titles. */
export function isSameName(a: string, b: string) {
  const [keyA, keyB] = [joined(titleMatchKey(a)), joined(titleMatchKey(b))];
  const isEqual =
    keyA && keyB ? keyA === keyB : foldedTitleKey(b) !== '' && foldedTitleKey(a) === foldedTitleKey(b);
  return isEqual && !areNamesakes(a, b);
}

/** Whether two names that are called alike say that they mean two titles: "Dune (1984)" and "Dune (2021)". */
function areNamesakes(a: string, b: string) {
  const [one, other] = [readTitleName(a), readTitleName(b)];
  const differ = <Value>(x: Value | null, y: Value | null) => x !== null && y !== null && x !== y;
  if (differ(one.country, other.country) || differ(one.season, other.season)) return true;
  if (one.year !== null && other.year !== null && Math.abs(one.year - other.year) > 1) return true;
  return (
    one.addition !== null &&
    other.addition !== null &&
    !isOtherName(one.addition, [wholeTitleKey(b)]) &&
    !isOtherName(other.addition, [wholeTitleKey(a)])
  );
}

/**
 * Whether a name saved for a stream can be that stream's title. Earlier versions took brackets and every word
 * that may be a mark out of a title, and saved "The French Dispatch" as "The Dispatch".
 */
export function isSavedTitle(saved: string, title: string) {
  if (isSameName(saved, title)) return true;
  if (areNamesakes(saved, title)) return false;
  const wordsOf = (name: string) => withoutMarkWords(comparableWords(replaceGroups(name, '()', ' ')));
  const words = wordsOf(saved);
  return words !== '' && words === wordsOf(title);
}
