import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { characterMap } from './character_map.ts';

const toAscii = characterMap({
  a: 'àáâãäå',
  c: 'ç',
  d: 'đð',
  e: 'èéêë',
  i: 'ìíîïı',
  l: 'ł',
  n: 'ñ',
  o: 'òóôõöø',
  u: 'ùúûü',
  y: 'ýÿ',
  A: 'ÀÁÂÃÄÅ',
  C: 'Ç',
  D: 'ĐÐ',
  E: 'ÈÉÊË',
  I: 'ÌÍÎÏİ',
  L: 'Ł',
  N: 'Ñ',
  O: 'ÒÓÔÕÖØ',
  U: 'ÙÚÛÜ',
  Y: 'ÝŸ',
  ae: 'æ',
  oe: 'œ',
  ss: 'ß',
  th: 'þ',
  AE: 'Æ',
  OE: 'Œ',
  Th: 'Þ',
  "'": '‘’',
  '"': '“”',
  '-': '–—',
  '...': '…',
});
const PLAIN_LETTERS = { e: 'èéêë', i: 'ìíîï', u: 'ùúûü', c: 'ç', n: 'ñ', y: 'ýÿ' };
// The match key keeps "å", "æ", "œ", "ø" and "ß"; the folded key spells them out.
const withoutAccents = characterMap({ ...PLAIN_LETTERS, a: 'àáâäã', o: 'òóôöõ' });
const withoutAnyAccents = characterMap({
  ...PLAIN_LETTERS,
  a: 'àáâäãå',
  o: 'òóôöõø',
  ae: 'æ',
  oe: 'œ',
  ss: 'ß',
});

const LONG_TAGS = new Set(
  'stfr vost vostfr multi imax dolby vision remux french truefrench subfrench hdr10 sub leg'.split(' '),
);
const FURTHER_TAGS = new Set(
  'stfr st vostfr vost vo vf fr en multi 4k dv hdr uhd fhd hd sd 3d imax leg sub'.split(' '),
);

/** Converts to plain ASCII. Returns null when nothing is left. */
export function foldToAscii(text: string) {
  const folded = toAscii(text)
    .replace(/\s/g, ' ')
    .replace(/[^ -~]/g, '');
  return folded.replace(BLANK_RUNS, ' ').trim() || null;
}

/** Takes tags such as "|FR|VOSTFR|HD|" off the start of a name. */
export function splitLeadingTags(text: string): { rest: string; tags: string } {
  const untagged = { rest: text, tags: '' };
  const first = /^\s*\|+([^|]{1,12})\|+/.exec(text);
  if (!first) return untagged;
  let tags = first[1]!;
  const words = tags.split(/[^A-Za-z0-9]+/).filter(Boolean);
  const isTag = (word: string) => word.length < 4 || LONG_TAGS.has(word.toLowerCase());
  if (words.length === 0 || !words.every(isTag)) return untagged;
  let rest = text.slice(first[0].length);
  for (;;) {
    const next = /^([A-Za-z0-9.+-]{1,6})\|+/.exec(rest);
    if (!next || !FURTHER_TAGS.has(next[1]!.toLowerCase().replaceAll('.', ''))) return { rest, tags };
    tags += ` ${next[1]}`;
    rest = rest.slice(next[0].length);
  }
}

/** The "AR - " of "AR - منارة". Before a Latin title, two letters may be part of the name. */
const MARK_BEFORE_OTHER_SCRIPT = /^\s*[a-z]{2}\s*[|\-:]\s*(?=\p{L})(?!\p{Script=Latin})/iu;
/** "Alien³" is "Alien 3". */
const RAISED_DIGITS = /[¹²³⁴⁵⁶⁷⁸⁹]+/g;
const ROMAN_NUMERALS: Record<string, string> = { i: '1', ii: '2', iii: '3', iv: '4', v: '5' };

/** The loosest key of a title: no tags, years, articles or punctuation, "Rocky V" equals "Rocky 5". */
export function titleMatchKey(text: string | null | undefined) {
  if (!text) return '';
  let key = withoutAccents(text.toLowerCase());
  key = replaceGroups(key, '[]', ' ');
  key = replaceGroups(key, '()', ' ');
  key = key.replace(RAISED_DIGITS, (digits) => ` ${digits.normalize('NFKC')}`);
  return (
    splitLeadingTags(key)
      .rest.replace(MARK_BEFORE_OTHER_SCRIPT, '')
      .replace(/^\s*(vf|fr|en|us|uk|es|it|de|multi|vostfr|vo|hd|fhd|uhd|4k|hdr)\s*[|\-:]\s*/i, '')
      // Only before something else: "It (2017)" is the film "It".
      .replace(/^\s*(vf|fr|en|us|uk|es|it|de|multi|vostfr|vo|hd|fhd|uhd|4k|hdr)\s+(?=\S)/i, '')
      .replace(
        /\b(4k|uhd|fhd|hd|hdr|hdr10|dolby|atmos|web-?dl|blu-?ray|multi|vostfr|truefrench|french)\b/gi,
        ' ',
      )
      .replace(/\b\d{3,4}p\b/gi, ' ')
      .replace(/\b(19|20)\d{2}\b/g, ' ')
      .replace(/[|\-_:.,!?•/&;~+]/g, ' ')
      .replace(/['’`"]/g, ' ')
      .replace(/\b(le|la|les|l|the|a|an|un|une|una|el|los|las|du|de|des|of)\b/g, ' ')
      .replace(/\b(and|et)\b/g, ' ')
      .replace(/\b(i{1,3}|iv|v)\b/g, (numeral) => ROMAN_NUMERALS[numeral]!)
      .replace(BLANK_RUNS, ' ')
      .trim()
  );
}

/** A title as people write it: "FR - Inception (2010) | 2010 4K" becomes "Inception". */
export function cleanDisplayTitle(text: string) {
  const title = splitLeadingTags(text)
    .rest.replace(MARK_BEFORE_OTHER_SCRIPT, '')
    .replace(/^\s*(vf|fr|en|us|uk|es|it|de|pt|multi|vostfr|vo)\s*[|\-:]\s+/i, '');
  return replaceGroups(replaceGroups(title, '()', ' '), '[]', ' ')
    .replace(/\|\s*(?:19|20)[0-9]{2}(?![0-9]).*$/, ' ')
    .replace(BLANK_RUNS, ' ')
    .replace(/^ ?\| /, '') // what is left of "VF | " once the language has been taken off
    .trim();
}

/** Takes quality and language off the end of a name, unless there is nothing else. */
export const withoutVersionTags = (text: string) =>
  text.replace(
    /(?<![\s|\-:])(?:[\s|\-:]+(?:4k|uhd|2160p|fhd|1080p|720p|hd|sd|hdr10\+?|hdr|dv|dolby\s*vision|hevc|h\.?265|x265|h\.?264|multi|vostfr|vost|vff|vfq|vf|vo|truefrench|french|imax|3d))+\s*$/i,
    '',
  );

/** The same without quality, language and " - 2021" at its end. */
export function versionDisplayTitle(text: string) {
  const title = withoutVersionTags(cleanDisplayTitle(text))
    .replace(YEAR_AT_END, '')
    .replace(/^[\s|\-:]+|(?<![\s|\-:])[\s|\-:]+$/g, '')
    .trim();
  return title || text.trim();
}

const YEAR_AT_END = /\s[-–]\s*(?:19|20)[0-9]{2}\s*$/;

/** A key that keeps letters of every script, articles and numerals. */
export function foldedTitleKey(text: string | null | undefined) {
  if (!text) return '';
  const title = cleanDisplayTitle(text).replace(YEAR_AT_END, '');
  return withoutAnyAccents(title.toLowerCase())
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}

/** The key of the catalogue's index. Titles such as "1917" have no match key and use the folded one. */
export const titleLookupKey = (text: string | null | undefined) =>
  titleMatchKey(text) || foldedTitleKey(text);

/** Equal TMDB ids decide where both are known, else the titles. */
export function isSameTitle(a: string, b: string, tmdbA?: number | null, tmdbB?: number | null) {
  if (tmdbA && tmdbB && tmdbA > 0 && tmdbB > 0) return tmdbA === tmdbB;
  const [keyA, keyB] = [titleMatchKey(a), titleMatchKey(b)];
  if (keyA && keyB) return keyA === keyB;
  return foldedTitleKey(b) !== '' && foldedTitleKey(a) === foldedTitleKey(b);
}
