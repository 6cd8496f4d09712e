const PLAIN_LETTERS = new Map(
  Object.entries({
    a: 'àáâäãå',
    ae: 'æ',
    c: 'ç',
    e: 'èéêë',
    i: 'ìíîï',
    n: 'ñ',
    o: 'òóôöõø',
    oe: 'œ',
    u: 'ùúûü',
    y: 'ýÿ',
    ss: 'ß',
  }).flatMap(([plain, accented]) => [...accented].map((letter) => [letter, plain] as const)),
);
const STOP_WORDS = new Set(
  [
    'qui que pour avec comme sans mais envie un une des',
    'with like for something without about some',
    'com para sem algo como con sin uma um',
  ].flatMap((words) => words.split(' ')),
);

/** Shorter queries are neither searched nor remembered. */
export const isSearchable = (text: string) => text.trim().length >= 2;

export const foldSearchText = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[ß-œ]/g, (letter) => PLAIN_LETTERS.get(letter) ?? letter);

/** All arguments are folded. Returns 0 for no match; among matches of one kind the shorter label wins. */
export const scoreLabelMatch = (key: string, primary: string, secondary: string) =>
  Math.max(scoreLabel(key, primary), secondary === '' ? 0 : scoreLabel(key, secondary));

function scoreLabel(key: string, label: string) {
  const position = label.indexOf(key);
  if (position < 0) return 0;
  const base = label === key ? 1000 : position === 0 ? 700 : label[position - 1] === ' ' ? 500 : 200;
  return base + 100 - Math.min(label.length, 100);
}

/** Whether the text reads like a description of what to watch rather than a name. */
export function isWishSentence(text: string) {
  const words = text.trim().toLowerCase().split(/\s+/);
  return words.length >= 5 || (words.length >= 3 && words.some((word) => STOP_WORDS.has(word)));
}
