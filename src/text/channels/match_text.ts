import { BLANK_RUNS } from '../blanks.ts';
import { characterMap } from '../character_map.ts';

const withoutSuperscripts = characterMap({
  A: 'ᴬ',
  B: 'ᴮ',
  D: 'ᴰ',
  E: 'ᴱ',
  F: 'ᶠ',
  G: 'ᴳ',
  H: 'ᴴ',
  I: 'ᴵ',
  K: 'ᴷ',
  L: 'ᴸ',
  M: 'ᴹ',
  N: 'ᴺ',
  O: 'ᴼ',
  P: 'ᴾ',
  R: 'ᴿ',
  S: 'ˢ',
  T: 'ᵀ',
  U: 'ᵁ',
  V: 'ⱽ',
  W: 'ᵂ',
  c: 'ᶜ',
  e: 'ᵉ',
  h: 'ʰ',
  v: 'ᵛ',
  0: '⁰',
  1: '¹',
  2: '²',
  3: '³',
  4: '⁴',
  5: '⁵',
  6: '⁶',
  7: '⁷',
  8: '⁸',
  9: '⁹',
  ' ': '\u00a0',
  '+': '＋',
});
const withoutAccents = characterMap({
  a: 'àáâãäå',
  c: 'çčć',
  e: 'éèêë',
  g: 'ğ',
  i: 'íìîïı',
  l: 'ł',
  n: 'ñ',
  o: 'óòôõöø',
  s: 'šş',
  u: 'úùûü',
  y: 'ýÿ',
  z: 'ž',
  ae: 'æ',
  oe: 'œ',
  ss: 'ß',
  "'": '‘’ʼ`´',
  '-': '–—',
});

/** Replaces look-alike characters and decodes the HTML entities that some providers send. */
export const decodeChannelName = (name: string) =>
  withoutSuperscripts(name)
    .replace(/&#0?39;/g, "'")
    .replaceAll('&amp;', '&')
    .replace(BLANK_RUNS, ' ')
    .trim();

/** Lower case without accents: the text on which channel names are compared and searched. */
export const normaliseChannelText = (text: string | null | undefined) =>
  withoutAccents(withoutSuperscripts(text ?? '').toLowerCase())
    .replace(BLANK_RUNS, ' ')
    .trim();
