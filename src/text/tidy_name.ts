import { BLANK_RUNS } from './blanks.ts';

/** Most names are tidy, and one test is faster than the steps below. */
const IS_TIDY = /^[A-Za-z0-9][^()[\]\s]*(?: [^()[\]\s]+)*(?<=[A-Za-z0-9!?])$/;
const SAYS_SOMETHING = /[\p{L}\p{N}]/u;

const DIVIDERS = String.raw`\s|:,;/–—_~=•·★☆✦✧✪❖➤►▶◉●■♦«»<>\-`;
const AT_START = new RegExp(`^[${DIVIDERS}#*.]+`);
const AT_END = new RegExp(`(?<![${DIVIDERS}#*.])[${DIVIDERS}#*.]+$`);
const IS_EMPTY = new RegExp(`^[${DIVIDERS}#*.]*$`);
/** Directly beside a word these belong to it: "#Alive", ".hack", "S.W.A.T.", "Wait...". */
const BEFORE_WORD = /(?<![#*.])(?:\.{3}|[#*.])$/;
const BEHIND_WORD = /^(?:\.{3}|[#*.])(?![#*.])/;
/** The end of a sentence: "The Harbour." */
const FULL_STOP = /(?<=[^\s.]{4})(?<!\bbros)\.$/i;

/**
 * The last step of every reader of names. Takes out brackets that are empty or lack the other half, and dividers
 * at the edges. Null when neither a letter nor a digit is left.
 */
export function tidyName(text: string): string | null {
  if (IS_TIDY.test(text)) return text;
  const name = (/[()[\]]/.test(text) ? withoutIdleBrackets(text) : text)
    .replace(AT_START, (run) => BEFORE_WORD.exec(run)?.[0] ?? '')
    .replace(AT_END, (run) => BEHIND_WORD.exec(run)?.[0] ?? '')
    .replace(/^([#*])(.*)\1$/, '$2')
    .replace(FULL_STOP, '')
    .replace(BLANK_RUNS, ' ');
  return SAYS_SOMETHING.test(name) ? name : null;
}

/** Puts a blank in place of each bracket that is empty or lacks the other half. */
function withoutIdleBrackets(text: string) {
  const open: { bracket: string; at: number }[] = [];
  const letters = text.split('');
  /** Everything from here on to the current place is blank or a divider. */
  let emptySince = 0;
  letters.forEach((letter, at) => {
    if (letter === '(' || letter === '[') open.push({ bracket: letter, at });
    else if (letter === ')' || letter === ']') {
      const group = open.at(-1);
      if (group?.bracket !== (letter === ')' ? '(' : '[')) letters[at] = ' ';
      else {
        open.pop();
        if (emptySince <= group.at) letters[group.at] = letters[at] = ' ';
      }
    } else if (!IS_EMPTY.test(letter)) emptySince = at + 1;
  });
  for (const { at } of open) letters[at] = ' ';
  return letters.join('');
}
