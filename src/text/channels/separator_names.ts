/** Playlists head their sections with rows such as "===== SPORTS =====", which are no channels. */

const isBlank = (character: string) =>
  /^[\t-\r \u00a0\u2000-\u200b\u202f\u205f\u3000\ufeff]$/.test(character);
/**
 * Below U+0080 a plain test does. Beyond it, combining marks count too, so an accent stored as a
 * character of its own does not end a word.
 */
const isWordCharacter = (character: string) =>
  character < '\u0080' ? /[A-Za-z0-9]/.test(character) : /[\p{L}\p{N}\p{M}]/u.test(character);
const isPlainCapital = (character: string | undefined) => /^[A-Z]$/.test(character ?? '');
/**
 * Letters of scripts without case equal their own upper case, so the lower case must differ as
 * well.
 */
const isCapital = (character: string) =>
  isPlainCapital(character) ||
  (character > '\u00bf' &&
    /\p{L}/u.test(character) &&
    character.toLowerCase() !== character &&
    character.toUpperCase() === character);

const MOST_HEADING_CHARACTERS = 16;
const LEAST_DECORATION = 3;
/** "◉◉ SPORTS ◉◉": such symbols are never part of a name, so two are enough. */
const IS_FRAMED_IN_SYMBOLS = /^\s*([\u2190-\u2bff])\1.*\1\1\s*$/su;

/**
 * A name that ends in a letter or digit is refused at once, since each of the three forms below
 * ends in a symbol.
 */
export function isSeparatorName(name: string) {
  const characters = [...name.trim()];
  const last = characters.at(-1);
  if (last === undefined || isWordCharacter(last)) return false;
  const leading = leadingDecoration(characters);
  const trailing = trailingDecoration(characters);
  // Something must remain between the two sides. In "=====" both scans run through the whole name,
  // so it is not framed and is left to `isMostlySymbols`.
  const isFramed =
    leading.count >= LEAST_DECORATION && trailing.count >= LEAST_DECORATION && leading.end < trailing.start;
  return isFramed || IS_FRAMED_IN_SYMBOLS.test(name) || isMostlySymbols(characters);
}

/**
 * A heading in either name is enough. An empty or missing display name is ignored.
 */
export const isPlaceholderChannel = ({ name, displayName }: { name: string; displayName?: string | null }) =>
  isSeparatorName(name) || (!!displayName && displayName !== name && isSeparatorName(displayName));

/** Symbols from `from` on, in steps of `step`, up to the next letter or digit. */
function scanSymbols(characters: readonly string[], from: number, step: 1 | -1) {
  let count = 0;
  let at = from;
  // Blanks are passed over but not counted, so "= = =" counts as three.
  for (; at >= 0 && at < characters.length && !isWordCharacter(characters[at]!); at += step)
    if (!isBlank(characters[at]!)) count++;
  return { count, at, isInside: at >= 0 && at < characters.length };
}

/** A short word in capitals may stand inside the decoration: "== FR == Sports ====". */
function leadingDecoration(characters: readonly string[]) {
  // In "== FR == Sports ====" the first scan counts 2 and stops at "F", the loop passes "FR ", and
  // the second scan counts 2 more and stops at "S". That makes 4, where 2 alone would be too few.
  const first = scanSymbols(characters, 0, 1);
  let at = first.at;
  let capitals = 0;
  for (; at < characters.length && at - first.at < MOST_HEADING_CHARACTERS; at++) {
    if (isCapital(characters[at]!)) capitals++;
    else if (!isBlank(characters[at]!)) break;
  }
  const second = scanSymbols(characters, at, 1);
  // In "===SPORTS===" the second scan runs off the end. Without `isInside` the closing symbols
  // would count as leading ones and leave nothing between the two sides.
  return capitals >= 2 && second.count > 0 && second.isInside
    ? { count: first.count + second.count, end: second.at }
    : { count: first.count, end: first.at };
}

/**
 * Mirrors `leadingDecoration`, but the inner word must be two to four capitals from A to Z without
 * blanks: "==== Sports == FR ==" has 4 symbols behind "Sports".
 */
function trailingDecoration(characters: readonly string[]) {
  const first = scanSymbols(characters, characters.length - 1, -1);
  let at = first.at;
  // Ends at the start of the name too, because an undefined character is no capital.
  while (isPlainCapital(characters[at])) at--;
  const capitals = first.at - at;
  const second = scanSymbols(characters, at, -1);
  return capitals >= 2 && capitals <= 4 && second.count > 0 && second.isInside
    ? { count: first.count + second.count, start: second.at + 1 }
    : { count: first.count, start: first.at + 1 };
}

/** "###", "== FR ==": symbols around at most two short words in capitals. "--TV--" is a name. */
function isMostlySymbols(characters: readonly string[]) {
  let symbols = 0;
  let words = 0;
  let wordLength = 0;
  const isHyphenOfWord = (at: number) =>
    characters[at] === '-' && (isPlainCapital(characters[at - 1]) || isPlainCapital(characters[at + 1]));
  for (const [at, character] of characters.entries()) {
    if (isPlainCapital(character)) {
      if (wordLength === 0) words++;
      wordLength++;
      if (words > 2 || wordLength > 4) return false;
    } else {
      // Lower case, digits, other scripts and single capitals make it a name. A single capital in
      // last place cannot occur, as the caller has refused such names.
      if (isWordCharacter(character) || wordLength === 1) return false;
      wordLength = 0;
      // Hyphens that touch a capital belong to the word, so "--TV--" has only 2 symbols and stays
      // a name.
      if (!isBlank(character) && !isHyphenOfWord(at)) symbols++;
    }
  }
  return symbols >= (words > 0 ? 4 : 3);
}
