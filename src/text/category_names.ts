import { CLEAR_CODES, isCountryOrLanguage, languageOfCode } from './name_marks.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { platformOfCategoryName } from './platforms.ts';
import { rememberWords } from './remembered_words.ts';
import { tidyName } from './tidy_name.ts';

/** Kinds of categories, in the order in which they are listed. */
export const categoryFamilies = ['platform', 'picks', 'genre', 'quality', 'lang'] as const;
export type CategoryFamily = (typeof categoryFamilies)[number];

/** A category, or the name that its provider gives it. */
export type NamedCategory = string | { readonly name: string; readonly dividedName?: string | undefined };
/** A cleaned name has no dividers, which tell the code of a language from a word. */
export const asWritten = (category: NamedCategory) =>
  typeof category === 'string' ? category : (category.dividedName ?? category.name);

const KIND = '(?:VOD|V|SRS|S|SERIES?|SÉRIES?|FILMS?|MOVIES?|DİZİ|DIZI)';
/**
 * "VOD | FR | ACTION" and "V|FR" are listed among films. Without a divider, "DE" in
 * "FILMS DE NOËL" is a word.
 */
const KIND_BEFORE_CODE = new RegExp(
  `^[\\s|]*${KIND}\\s*[|:–—-][\\s|]*(?=([A-Z]{2,4})\\s*(?:[|:–—-]|$))`,
  'i',
);
/** "VOD FR ACTION" */
const VOD_BEFORE_CODE = /^[\s|]*VOD\s+(?=([A-Z]{2,4})(?:\s|$))/;
/** "TR/FILM ➤ AKSIYON" */
const KIND_BEHIND_CODE = new RegExp(`^([A-Z]{2,3})/${KIND}\\s*(?=\\|)`);

/** The name in plain letters, with bars between its parts and without the kind that a tab need not say. */
export const plainCategoryName = rememberWords((name: string) => {
  const text = unifyDividers(plainCapitals(name))
    .replace(/\((\|[A-Z]{2}\|)\)/g, '$1')
    .replace(/[❖➤►▶◉■♦]/g, '|')
    .replace(KIND_BEHIND_CODE, '$1 ');
  const code = KIND_BEFORE_CODE.exec(text)?.[1];
  if (code && isCountryOrLanguage(code.toUpperCase())) return text.replace(KIND_BEFORE_CODE, '');
  return CLEAR_CODES.has(VOD_BEFORE_CODE.exec(text)?.[1] ?? '') ? text.replace(VOD_BEFORE_CODE, '') : text;
});

/** "FR" for a category that is only called "[FR]". */
export function codeAlone(name: string) {
  const text = (tidyName(name) ?? '').replace(/^[([](.*)[)\]]$/, '$1');
  return isCountryOrLanguage(text) ? text.toUpperCase() : null;
}

/**
 * "IN THEATERS", "NO CINEMA", "AL CINEMA" and "EN CINES" begin with a word. "EN | CINES" begins with a code.
 */
const IS_WORD =
  /^\s*(?:in|no|al|en)\s+(?:cin[eé]|theat|kino|salas?(?!\p{L})|salles?(?!\p{L})|carteler|estren)/iu;
const CODE_IN_FRONT =
  /^[\s|[(]*(?<code>[A-Za-z]{2,4}(?:-[A-Za-z]{2})?)(?![A-Za-zÀ-ÿ0-9])(?<divider>[\s|\]):(\-–—]+)(?=\S)/;

/** Where a category's name says what its titles are. */
interface CategoryCodes {
  /** The country or language code in front: "FR" of "FR | Action". */
  readonly prefix: string | null;
  /** The language of its films and series: "fr" for "FR| COMÉDIE". */
  readonly language: string | null;
}

const readCodes = rememberWords((name: string): CategoryCodes => {
  const text = plainCategoryName(name);
  const { code = '', divider = '' } = CODE_IN_FRONT.exec(text)?.groups ?? {};
  // "IN THEATERS" has only a blank there, and "AM-PM" no blank.
  const isCode = /[|\]):(]|\s[-–—]/.test(divider)
    ? isCountryOrLanguage(code)
    : CLEAR_CODES.has(code.toUpperCase());
  const prefix = isCode && !IS_WORD.test(text) ? code.toUpperCase() : null;
  const words = text.split(/[^\p{L}]+/u).filter((word) => word.length >= SHORTEST_LANGUAGE_WORD);
  const languages = [prefix ?? codeAlone(text) ?? '', ...words].map(languageOfCode);
  return { prefix, language: languages.find(Boolean) ?? null };
});

export const categoryLanguagePrefix = (category: NamedCategory) => readCodes(asWritten(category)).prefix;
export const categoryLanguage = (category: NamedCategory) => readCodes(asWritten(category)).language;

/** Shorter words also mean something else: "Films de Noël". */
const SHORTEST_LANGUAGE_WORD = 5;

const COMMON_SHARE = 0.6;

/** Returns the prefix that so many categories share that it carries no information. */
export function dominantCategoryPrefix(categories: readonly NamedCategory[]) {
  const counts = new Map<string, number>();
  for (const category of categories) {
    const prefix = categoryLanguagePrefix(category);
    if (prefix) counts.set(prefix, (counts.get(prefix) ?? 0) + 1);
  }
  const [top] = [...counts].sort((a, b) => b[1] - a[1]);
  return categories.length >= 2 && top && top[1] >= categories.length * COMMON_SHARE ? top[0] : null;
}

const IS_3D = /(?<![A-Z0-9])3D(?![A-Z0-9])/;

export function categoryFamilyOf(name: string, dominantPrefix: string | null): CategoryFamily {
  const text = name.toUpperCase();
  if (platformOfCategoryName(name)) return 'platform';
  if (
    /4K|UHD|HDR|DOLBY|IMAX|(?<![A-Z0-9])3D(?![A-Z0-9])|HEVC|FHD|[XH]\.?26[45]|(?<![A-Z0-9])AV1(?![A-Z0-9])|10 ?BITS?/.test(
      text,
    )
  )
    return 'quality';
  if (/[\u0600-\u06ff]/.test(name)) return 'lang';
  if (
    /FRAN[CÇ]AIS|FRANCE|ARABE|ARABIC|VOST|MAGHR|TURC|TURK|ESPA|ENGLISH|ANGLAIS|AFRI|BOLLYWOOD|HINDI|INDIEN|ITALI|PORTUG|ALLEMAND|GERMAN/.test(
      text,
    )
  )
    return 'lang';
  if (!dominantPrefix && codeAlone(name)) return 'lang';
  return /R[ÉE]CEMMENT|AJOUT|NOUVEAU|COUP DE C|S[ÉE]LECTION|BOX OFFICE|OSCAR|FIN D|POPULAIRE|(?<![A-Z])TOP(?![A-Z])|TENDANCE|ADDED|(?<![A-Z])NEW(?![A-Z]| YORK| ZEALAND)|LATEST/.test(
    text,
  )
    ? 'picks'
    : 'genre';
}

/** The small mark on a category's tile. */
export function categoryBadge(name: string) {
  const text = name.toUpperCase();
  if (text.includes('DOLBY')) return 'DV';
  if (text.includes('IMAX')) return 'IMAX';
  if (IS_3D.test(text)) return '3D';
  return ['4K', 'HDR'].find((format) => text.includes(format)) ?? null;
}

const NEW =
  /^(?:r[ée]cemment|r[ée]cents?|recently|recientes?|recientemente|new|newest|latest|nouveau(?:x|t[ée]s?)?|nouvelles?|novedades|estrenos?|lan[çc]amentos?|novidades|neue?|nuovi|yeni)$/iu;
const BESIDE_NEW =
  /^(?:added|ajout\p{L}*|subidas|releases?|sorties|films?|filmes?|movies?|s[ée]ries?|pel[ií]culas?|episodes|vod|tv|the|in|en|\d{4})$/iu;

/** "FR | Latest movies" would repeat the row of new titles. "New York Stories" would not. */
export function saysOnlyNew(name: string) {
  const words = plainCategoryName(name).match(/[\p{L}\p{N}]+/gu) ?? [];
  return (
    words.some((word) => NEW.test(word)) &&
    words.every((word) => NEW.test(word) || BESIDE_NEW.test(word) || isCountryOrLanguage(word))
  );
}
