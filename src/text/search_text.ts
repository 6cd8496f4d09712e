import { comparableWords } from './plain_letters.ts';

const STOP_WORDS = new Set(
  [
    'qui que pour avec comme sans mais envie un une des',
    'with like for something without about some',
    'com para sem algo como con sin uma um',
  ].flatMap((words) => words.split(' ')),
);

/** Shorter queries are neither searched nor remembered. */
export const isSearchable = (text: string) => text.trim().length >= 2;

/** What viewers write in one way and providers in another. */
const SAME_NUMBER = new Map(
  [
    '1 one uno',
    '2 two ii deux due',
    '3 three iii trois tre',
    '4 four iv',
    '5 five',
    '6 six vi',
    '7 seven vii',
    '8 eight viii',
    '9 nine ix',
  ]
    .map((words) => words.split(' '))
    .flatMap((words) => words.map((word) => [word, words] as const)),
);
// "Dune : Deuxième partie", "Duna: Parte dos"
for (const word of ['deuxieme', 'dos', 'dois']) SAME_NUMBER.set(word, ['2']);

/** "Dune part two" finds "Dune 2", and "Tom and Jerry" finds "Tom & Jerry". */
const OPTIONAL = new Set(
  (
    'and et the a an of le la les l de du des el los part partie parte chapter chapitre vol volume ' +
    'episode episodes episodio capitulo folge puntata'
  ).split(' '),
);
/** A series is listed without the season that the viewer has in mind: "Breaking Bad S02", "Dark Staffel 2". */
const SEASON =
  /(?<!\S)(?:s\d{1,2}(?: ?e\d{1,3})?|(?:season|saison|temporada|staffel|stagione|seizoen|sezon|сезон|الموسم)(?: \d{1,2}(?: (?:episode|episodio|capitulo|folge|puntata) \d{1,3})?)?)(?!\S)/gu;

/** "Anatomie d'une chute" is not what "dune" means. */
const IS_FRENCH_PAIR = /^(?:[cdjlmnst]|qu)['’]\p{L}{1,3}$/iu;

const wordsOf = (text: string) =>
  comparableWords(text.includes('+') ? text.replace(/(?<=[\p{L}\p{N}])\+/gu, ' plus ') : text);

/**
 * The text in which a query is searched: the words of a name, and in a second line other
 * spellings of them and what the provider adds. "FR - Spider-Man 2 (4K)" is found by "spiderman",
 * "spider man two" and "spider 4k".
 */
export function searchLabel(name: string, providerNames = '') {
  const main = wordsOf(name);
  const words = main.split(' ');
  const others = new Set<string>();
  // "Spider-Man", "SAT.1", "L'Équipe"
  for (const [compound] of name.matchAll(/[\p{L}\p{N}]+(?:[-.'’·•][\p{L}\p{N}]+)+/gu))
    if (!IS_FRENCH_PAIR.test(compound)) others.add(wordsOf(compound).replaceAll(' ', ''));
  // "TVN 24", also behind a country or an article: "PL: TVN 24", "La La Land"
  if (words.length > 1) others.add(words.slice(0, 3).join(''));
  if (words.length > 2 && words[0]!.length < 4) others.add(words.slice(1, 4).join(''));
  words.forEach((word, at) => {
    const numbers = SAME_NUMBER.get(word);
    for (const number of numbers ?? []) others.add(number);
    if (numbers && at > 0) others.add(words[at - 1]! + numbers[0]!);
    const parts = /^(\p{L}+)(\d+)$/u.exec(word);
    if (parts) others.add(parts[1]!).add(parts[2]!);
  });
  if (providerNames) for (const word of wordsOf(providerNames).split(' ')) others.add(word);
  for (const word of words) others.delete(word);
  return others.size > 0 ? `${main}\n${[...others].join(' ')}` : main;
}

/** What the index needs of an item: its name, the name that the viewer gave it, and those of the provider. */
export type NamesToFold = readonly [name: string, displayName: string, providerNames: string];

/** Two labels for each item; the second one is empty when the viewer gave it no name. */
export const foldNames = (names: readonly NamesToFold[]) =>
  names.flatMap(([name, displayName, providerNames]) => [
    searchLabel(name, providerNames),
    displayName && searchLabel(displayName),
  ]);

export interface SearchQuery {
  /** The whole query, to find it as one phrase. */
  readonly phrase: string;
  /** The words that a label must have. */
  readonly words: readonly string[];
}

export function readQuery(text: string): SearchQuery {
  const phrase = wordsOf(text);
  const all = phrase.split(' ').filter(Boolean);
  const needed = phrase
    .replace(SEASON, ' ')
    .split(' ')
    .filter((word) => word && !OPTIONAL.has(word));
  // The longest word excludes most labels.
  return { phrase, words: (needed.length > 0 ? needed : all).sort((a, b) => b.length - a.length) };
}

/** "Dune 2" means the second part rather than "Dune (2021)". */
const PART_OF_NUMBER = 250;
const cutsNumber = (label: string, end: number) => isDigit(label, end - 1) && isDigit(label, end);
const isDigit = (text: string, at: number) => text.charCodeAt(at) >= 48 && text.charCodeAt(at) <= 57;

/**
 * Returns 0 for no match, or for one that cannot beat a score. Among matches of one
 * kind the shorter label wins.
 */
export function scoreLabelMatch({ phrase, words }: SearchQuery, label: string, scoreToBeat = 0) {
  if (label === '') return 0;
  const end = label.indexOf('\n');
  const length = end < 0 ? label.length : end;
  const shortness = 100 - Math.min(length, 100);
  const whole = length === phrase.length ? 1000 : 700;
  if (whole + shortness <= scoreToBeat) return 0;
  if (label.startsWith(phrase))
    return (cutsNumber(label, phrase.length) ? PART_OF_NUMBER : whole) + shortness;
  if (500 + shortness <= scoreToBeat) return 0;
  let base = 400;
  for (const word of words) {
    const first = label.indexOf(word);
    if (first < 0) return 0;
    let at = first;
    let beginsNumber = false;
    for (; at >= 0; at = label.indexOf(word, at + 1)) {
      if (at > 0 && label[at - 1]! > ' ') continue;
      if (!cutsNumber(label, at + word.length)) break;
      beginsNumber = true;
    }
    if (at > length) base = Math.min(base, 300);
    else if (at < 0 && beginsNumber) base = Math.min(base, PART_OF_NUMBER);
    // A part of a word counts least. Two letters inside one mean nothing, nor does
    // where words were put together.
    else if (at < 0 && (word.length < 3 || first > length)) return 0;
    else if (at < 0) base = 200;
  }
  const position = label.indexOf(` ${phrase}`);
  const isPhrase = position > 0 && position < length && !cutsNumber(label, position + 1 + phrase.length);
  return (isPhrase ? 500 : base) + shortness;
}

/** Shorter words mean something else when a letter changes. */
const SHORTEST_MISTYPED = 5;

export const mayBeMistyped = (word: string) => word.length >= SHORTEST_MISTYPED && !/\d/.test(word);

/** Like `scoreLabelMatch`, but each longer word may have one typing mistake behind its first letter. */
export function scoreSimilarLabel({ phrase, words }: SearchQuery, label: string, scoreToBeat = 0) {
  if (label === '') return 0;
  const end = label.indexOf('\n');
  // The most similar name has about as many letters.
  const score = 100 - Math.min(Math.abs((end < 0 ? label.length : end) - phrase.length), 99);
  return score > scoreToBeat && words.every((word) => hasSimilarWord(label, word)) ? score : 0;
}

function hasSimilarWord(label: string, word: string) {
  const isExact = !mayBeMistyped(word);
  for (let at = label.indexOf(word[0]!); at >= 0; at = label.indexOf(word[0]!, at + 1)) {
    if (at > 0 && label[at - 1]! > ' ') continue;
    if (isExact ? label.startsWith(word, at) : beginsAlike(label, at, word)) return true;
  }
  return false;
}

/**
 * Whether the text goes on with the word, apart from one letter that is wrong, missing, swapped or too many.
 */
function beginsAlike(text: string, start: number, word: string) {
  let right = 0;
  while (right < word.length && text[start + right] === word[right]) right++;
  if (right === word.length) return true;
  const at = start + right;
  const rest = word.slice(right + 1);
  return (
    text.startsWith(rest, at + 1) ||
    text.startsWith(rest, at) ||
    text.startsWith(word.slice(right), at + 1) ||
    (text[at] === word[right + 1] && text.startsWith(word[right]! + word.slice(right + 2), at + 1))
  );
}

/** Whether the text reads like a description of what to watch rather than a name. */
export function isWishSentence(text: string) {
  const words = text.trim().toLowerCase().split(/\s+/);
  return words.length >= 5 || (words.length >= 3 && words.some((word) => STOP_WORDS.has(word)));
}
