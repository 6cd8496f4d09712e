import { rememberWords } from './remembered_words.ts';

/** Writes plainly what providers decorate names with: "┃FR┃ Été ᴴᴰ" is "|FR| Été HD". */

const SMALL_CAPITALS = 'ᴀʙᴄᴅᴇꜰɢʜɪᴊᴋʟᴍɴᴏᴘꞯʀꜱᴛᴜᴠᴡʏᴢ';
const PLAIN_CAPITALS = 'ABCDEFGHIJKLMNOPQRSTUVWYZ';
const RAISED_CAPITALS = 'ᴬᴮᴰᴱᴳᴴᴵᴶᴷᴸᴹᴺᴼᴾᴿᵀᵁⱽᵂ';
const RAISED_LETTERS = 'ᵃᵇᶜᵈᵉᶠᵍʰⁱʲᵏˡᵐⁿᵒᵖʳˢᵗᵘᵛʷˣʸᶻᶦᶫᶰᶸ';
const RAISED_DIGITS = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺';
const DECORATED = new RegExp(`[${SMALL_CAPITALS}${RAISED_CAPITALS}${RAISED_LETTERS}${RAISED_DIGITS}]+`, 'g');
const IS_NUMBER = new RegExp(`^[${RAISED_DIGITS}]+$`);
const IS_ORDINAL = new RegExp(`^[${RAISED_LETTERS}${RAISED_DIGITS}]+$`);
/** Full-width, bold and boxed letters. */
const STYLED = /[\uff01-\uff5e\u{1d400}-\u{1d7ff}\u{1f130}-\u{1f149}]+/gu;
const DECORATION = /[²³¹\u0262-\u02ff\u1d00-\u1dbf\u2070-\u207f\u2c7d\ua730-\uffff]/;

/** Few names have such letters, and a test is faster than a replacement. */
export const isDecorated = (text: string) => DECORATION.test(text);

/** Without its mark, a raised letter can still be a small capital. */
function plainCapital(letter: string) {
  const plain = letter.normalize('NFKC');
  return PLAIN_CAPITALS[SMALL_CAPITALS.indexOf(plain)] ?? plain.toUpperCase();
}
const plainWord = rememberWords((letters) => [...letters].map(plainCapital).join(''));

/**
 * Writes raised, small, bold and boxed letters as plain ones: "TF1ᴴᴰ" is "TF1 HD", "ᴜʜᴅ" is "UHD". Raised
 * digits and endings that belong to a title stay, as in "Alien³" and "La 7ᵉ Compagnie".
 */
export function plainCapitals(text: string) {
  if (!isDecorated(text)) return text;
  return text
    .replace(STYLED, (letters) => letters.normalize('NFKC'))
    .replace(DECORATED, (letters, start: number, whole: string) => {
      const isAttached = /[\p{L}\p{N}]/u.test(whole[start - 1] ?? '');
      if (IS_NUMBER.test(letters) || (isAttached && IS_ORDINAL.test(letters))) return letters;
      const plain = plainWord(letters);
      return isAttached && letters.length > 1 && RAISED_CAPITALS.includes(letters[0]!) ? ` ${plain}` : plain;
    });
}

const FLAG = /[\u{1f1e6}-\u{1f1ff}]{2}/gu;
const letterOfFlag = (half: string) => String.fromCharCode(half.codePointAt(0)! - 0x1f1e6 + 65);
const BARS = /[┃│║⏐❘❙❚▎▏▌▍¦ǀ∣｜]/g;
/** "⭐FR⭐ x", "✪UK✪ x" */
const CODE_IN_SYMBOLS = /^\s*([✪✯✰★☆✦✧⭐●•◉❖♦■►▶])\ufe0f?([A-Z]{2,3})\1\ufe0f?(?=\s)/u;
const SYMBOLS = /(?<![^\s|])[✪✯✰★☆✦✧⭐●•◉⚫❖♦■▪►▶➤»]+\ufe0f?(?!\S)/gu;

/**
 * Writes every divider as a bar: "┃FR┃ x" is "|FR| x", "FR ✪ x" is "FR | x", "🇫🇷 x" is "|FR| x". Symbols
 * count only between blanks, because "WALL•E" is a name.
 */
export function unifyDividers(text: string) {
  // Few names have such dividers, and a test is faster than a replacement.
  if (!/[¦»ǀ\u2022\u2200-\u27ff\u2b50\ud83c｜]/.test(text)) return text;
  return (
    text
      .replace(FLAG, (flag) => `|${[...flag].map(letterOfFlag).join('')}|`)
      .replace(BARS, '|')
      // "🇫🇷 | x"
      .replace(/^(\|[A-Z]{2}\|)\s*\|/, '$1')
      .replace(CODE_IN_SYMBOLS, '|$2|')
      .replace(SYMBOLS, '|')
  );
}

/** Letters that Unicode does not take apart. */
const UNDIVIDED: Readonly<Record<string, string>> = {
  æ: 'ae',
  Æ: 'AE',
  œ: 'oe',
  Œ: 'OE',
  ß: 'ss',
  ẞ: 'SS',
  þ: 'th',
  Þ: 'Th',
  ð: 'd',
  Ð: 'D',
  ø: 'o',
  Ø: 'O',
  ł: 'l',
  Ł: 'L',
  đ: 'd',
  Đ: 'D',
  ħ: 'h',
  Ħ: 'H',
  ı: 'i',
  ŧ: 't',
  Ŧ: 'T',
  ə: 'e',
  Ə: 'E',
};
const LATIN_WITH_ACCENT = /[À-ÖØ-öø-ɏəḀ-ỿ]/g;
const folded = new Map<string, string>();

function foldLetter(letter: string) {
  let plain = folded.get(letter);
  if (plain === undefined) {
    plain = UNDIVIDED[letter] ?? letter.normalize('NFD').replace(/\p{M}/gu, '');
    folded.set(letter, plain);
  }
  return plain;
}

/**
 * Takes the accents off all Latin letters: "Ertuğrul, Cœur, Żółć" is "Ertugrul, Coeur,
 * Zolc". Keeps other scripts.
 */
export function foldAccents(text: string) {
  // Accents may also come as characters of their own.
  const composed = /[\u0300-\u036f]/.test(text) ? text.normalize('NFC') : text;
  return composed.replace(LATIN_WITH_ACCENT, foldLetter);
}

const IS_ASCII = /^[\0-\x7f]*$/;
const ARABIC: Readonly<Record<string, string>> = { أ: 'ا', إ: 'ا', آ: 'ا', ى: 'ي', ة: 'ه' };

/**
 * The words of a text for comparing: lower case, without accents and punctuation, "S.W.A.T." in one word.
 * Vowel signs of Arabic and its forms of alef go too, because writers leave them out.
 */
export function comparableWords(text: string) {
  const lower = text.toLowerCase();
  let plain = IS_ASCII.test(lower) ? lower : foldAccents(lower);
  const isAscii = IS_ASCII.test(plain);
  if (!isAscii)
    plain = foldAccents(lower.replace(/(?<=\p{L})[²³¹⁰-⁹]/gu, ' $&').normalize('NFKC'))
      // "İ" keeps its dot in lower case.
      .replace(/[\u0307\u0610-\u061a\u0640\u064b-\u065f]/g, '')
      .replace(/[أإآىة]/g, (letter) => ARABIC[letter]!)
      .replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 15))
      .replaceAll('ё', 'е');
  if (/[.*]/.test(plain))
    plain = plain.replace(
      /(?<![\p{L}\p{N}])(?:\p{L}[.*]){2,}(?:\p{L}(?!\p{L}))?/gu,
      (letters) => `${letters.replace(/[.*]/g, '')} `,
    );
  // Patterns for all scripts take several times as long.
  return plain.replace(isAscii ? /[^a-z0-9]+/g : /[^\p{L}\p{M}\p{N}]+/gu, ' ').trim();
}

const lettersOfWord = rememberWords((word) => comparableWords(word).replaceAll(' ', ''));

/** The same without the blanks between the words. */
export function comparableLetters(text: string) {
  const plain = text.toLowerCase();
  return IS_ASCII.test(plain)
    ? plain.replace(/[^a-z0-9]+/g, '')
    : text.split(' ').map(lettersOfWord).join('');
}

/** Whether the text has every word of the query, whole or in part. Both are `comparableWords`. */
export const hasWords = (text: string, query: string) =>
  query.split(' ').every((word) => text.includes(word));
