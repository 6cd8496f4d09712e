import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { languageRank } from './language_rank.ts';
import { languageOfCode } from './name_marks.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { platformOfCategoryName } from './platforms.ts';
import { rememberWords } from './remembered_words.ts';
import { nonEmptyText, type Row } from './row_values.ts';

/** Kinds of categories, in the order in which they are listed. */
export const categoryFamilies = ['platform', 'picks', 'genre', 'quality', 'lang'] as const;
export type CategoryFamily = (typeof categoryFamilies)[number];

const QUALITY_WORDS =
  /\b(FHD\+|SD|HD|FHD|FULL[\s-]?HD|[48]K|UHD|LOW|LQ|RAW|\d{3,4}P|\d{2,3} ?FPS|H\.?265|HEVC|H\.?264|AVC|BACK\s*UP|BKP|SECOURS)(?![A-Za-z0-9])/gi;
const REMARKS = /[([](?:B|GEO[ -]?BLOCKED|NOT 24\/7)[)\]]/gi;

const plainText = (name: string) => {
  const text = unifyDividers(plainCapitals(name));
  const code = KIND_AND_CODE.exec(text)?.groups?.code;
  return code !== undefined && COUNTRY_CODES.has(code.toUpperCase()) ? text.replace(KIND, '') : text;
};
/**
 * "VOD | FR | ACTION" and "V|FR" are listed among films. Without a divider, "DE" in
 * "FILMS DE NOËL" is a word.
 */
const KIND = /^[\s|]*(?:VOD|V|SRS|S|SERIES?|SÉRIES?|FILMS?|MOVIES?)\s*[|:–—-][\s|]*/i;
const KIND_AND_CODE = new RegExp(`${KIND.source}(?<code>[A-Z]{2,4})\\s*(?:[|:–—-]|$)`, 'i');

/** A category, or the name that its provider gives it. */
export type NamedCategory = string | { readonly name: string; readonly dividedName?: string | undefined };
/** A cleaned name has no dividers, which tell the code of a language from a word. */
const asWritten = (category: NamedCategory) =>
  typeof category === 'string' ? category : (category.dividedName ?? category.name);

/** The name of a category without quality and backup words, as shown for categories merged into one. */
export function cleanCategoryName(name: string) {
  const cleaned = withoutQuality(name)
    .replace(/\(\s+/g, '(')
    .replace(/(?<!\s)\s+\)/g, ')')
    .replace(BLANK_RUNS, ' ')
    .trim();
  // "★ 4K UHD ★" would leave only its stars.
  return /[\p{L}\p{N}]/u.test(cleaned) ? cleaned : name;
}

/** Categories with the same key are one: "FILMS FHD" and "Films 4K". */
export function categoryMergeKey(name: string) {
  return (withoutQuality(name).replace(BLANK_RUNS, ' ').trim() || name.trim()).toLowerCase();
}

/**
 * Categories of one name become one, whose id lists all of theirs: "3,9". `divided_name`
 * is set where it says more.
 */
export function mergeCategoriesByName(categories: readonly Row[]) {
  const merged = new Map<string, { ids: Set<string>; name: string }>();
  for (const category of categories) {
    const id = nonEmptyText(category.category_id);
    if (id === null) continue;
    const name = nonEmptyText(category.category_name) ?? '';
    const key = categoryMergeKey(name);
    const known = merged.get(key);
    if (known) known.ids.add(id);
    else merged.set(key, { ids: new Set([id]), name });
  }
  return [...merged.values()].map(({ ids, name }) => {
    const clean = cleanCategoryName(name);
    // Its quality is all that tells "VOD - 4K" from the other categories.
    const isOnlyQuality = ids.size === 1 && /^(?:vod|films?|movies?|series?|s[ée]ries?|tv)$/i.test(clean);
    const shown = isOnlyQuality ? name.trim() : clean;
    const divided = taglessText(name).replace(BLANK_RUNS, ' ').trim();
    return {
      category_id: [...ids].join(','),
      category_name: shown,
      ...(divided !== shown && /[\p{L}\p{N}]/u.test(divided) && !isOnlyQuality && { divided_name: divided }),
    };
  });
}

const taglessText = (name: string) => plainText(name).replace(REMARKS, ' ').replace(QUALITY_WORDS, ' ');
const withoutQuality = (name: string) =>
  taglessText(name)
    .replaceAll('|', ' ')
    .replace(/(^|\s)[/-]+(?=\s|$)/g, ' ')
    .replace(/\(\s*\)|\[\s*\]/g, ' ');

const COUNTRY_CODES = new Set(
  (
    'FR EN UK US USA AR TR DE ES IT PT BE CA CH NL PL IN AF MA DZ TN EX-YU EXYU AL RO GR RU KR JP CN BR MX LAT QC ' +
    'SE NO DK FI IR PK BD SO KU ARAB'
  ).split(' '),
);
const codeOf = (name: string) => {
  const code = name
    .trim()
    .toUpperCase()
    .replace(/[\s|[\]()\-–—:]/g, '');
  return COUNTRY_CODES.has(code) ? code : null;
};

/**
 * "IN THEATERS", "NO CINEMA", "AL CINEMA" and "EN CINES" begin with a word. "EN | CINES" begins with a code.
 */
const IS_WORD =
  /^\s*(?:in|no|al|en)\s+(?:cin[eé]|theat|kino|salas?(?!\p{L})|salles?(?!\p{L})|carteler|estren)/iu;

/** Where a category's name says what its titles are. */
interface CategoryCodes {
  /** The country or language code in front: "FR" of "FR | Action". */
  readonly prefix: string | null;
  /** The language of its films and series: "fr" for "FR| COMÉDIE". */
  readonly language: string | null;
}

const readCodes = rememberWords((name: string): CategoryCodes => {
  const text = plainText(name);
  const code = /^[\s|[(]*([A-Za-z]{2,4}(?:-[A-Za-z]{2})?)(?![A-Za-zÀ-ÿ0-9])[\s|\]):\-–—]+(?=\S)/
    .exec(text)?.[1]
    ?.toUpperCase();
  const prefix = code !== undefined && COUNTRY_CODES.has(code) && !IS_WORD.test(text) ? code : null;
  const words = text.split(/[^\p{L}]+/u).filter((word) => word.length >= SHORTEST_LANGUAGE_WORD);
  const languages = [prefix ?? codeOf(text) ?? '', ...words].map(languageOfCode);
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
  if (ARABIC.test(name)) return 'lang';
  if (
    /FRAN[CÇ]AIS|FRANCE|ARABE|ARABIC|VOST|MAGHR|TURC|TURK|ESPA|ENGLISH|ANGLAIS|AFRI|BOLLYWOOD|HINDI|INDIEN|ITALI|PORTUG|ALLEMAND|GERMAN/.test(
      text,
    )
  )
    return 'lang';
  if (!dominantPrefix && codeOf(name)) return 'lang';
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

/** What a category is called on screen: "FR| ★ NETFLIX FHD ★" becomes "FR · Netflix FHD". */
export function categoryDisplayLabel(category: NamedCategory, dominantPrefix: string | null) {
  const trimmed = plainText(asWritten(category)).trim();
  const code = codeOf(trimmed);
  if (code && code !== dominantPrefix) return code;
  const ownPrefix = otherPrefix(trimmed, dominantPrefix);
  const prefix = ownPrefix ?? dominantPrefix;
  const parts = (prefix ? stripCategoryPrefix(trimmed, prefix) : trimmed)
    .replace(/^[\s★✦✧☆»«•·*#=~|\-–—_.:]+/, '')
    .replace(/(?<![\s★✦✧☆»«•·*#=~|\-–—_.:!])[\s★✦✧☆»«•·*#=~|\-–—_.:!]+$/, '')
    .split(/[|｜]/)
    .map((part) => part.trim())
    .filter(Boolean);
  // A name given in two scripts is shown in one. "FILMES | 2021" has one.
  const isInOtherScript = (part: string) => /\p{L}/u.test(part) && !isLatinPart(part);
  const latinParts = parts.some(isLatinPart) ? parts.filter((part) => !isInOtherScript(part)) : parts;
  const shown = latinParts.map(prettifyCategoryPart).filter(Boolean);
  return [...(ownPrefix ? [ownPrefix] : []), ...shown].join(' · ') || trimmed;
}

/**
 * The code of a category among many that begin with another one. It is kept, unless it
 * may be a word: "IN CINEMAS".
 */
function otherPrefix(name: string, dominantPrefix: string | null) {
  const prefix = categoryLanguagePrefix(name);
  const isWord = dominantPrefix !== null && /^(?:IN|NO|SO|BE|IT|DE|ES|LAT|CA)\s+[^\s|:–—-]/i.test(name);
  return prefix === dominantPrefix || isWord ? null : prefix;
}

/** The kind that a tab of films or of series need not say. It stays in "Films de Noël". */
const LEADING_KIND =
  /^(?:vod|s[ée]ries?|films?|filmes|movies?|pel[ií]culas?|dizi)(?:$|\s+(?!(?:de|du|des|d|of|for|with|to|para|con|com|en|em|y|e|et|and|the|le|la)(?![\p{L}\p{N}]))(?=\p{L}))/iu;

/**
 * What a viewer calls a category as the title of a row: "Drama" for "EN | SERIES DRAMA", and "French" for "FR
 * | FILMS". Of other languages than the viewer's and that of most categories, the code stays in front.
 */
export function categoryTitle(category: NamedCategory, uiLanguage: string, dominantPrefix: string | null) {
  const code = categoryLanguagePrefix(category) ?? codeOf(plainText(asWritten(category)));
  const language = code && categoryLanguage(code);
  const isOwn = language !== null && languageRank({ name: '', categoryLanguage: language }, uiLanguage) === 0;
  const label = categoryDisplayLabel(category, isOwn ? code : dominantPrefix);
  const start = `${code} · `;
  const said = label === code ? '' : label.startsWith(start) ? label.slice(start.length) : label;
  const rest = said.replace(LEADING_KIND, '');
  if (rest === '') return (language && languageName(language, uiLanguage)) || label;
  return (label.startsWith(start) ? start : '') + categoryDisplayLabel(rest, null);
}

const PLATFORM_NAMES =
  /netflix|disney|paramount|amazon|prime(?:\s*video)?|apple(?:\s*tv)?|hbo|canal(?:\s*plus)?|(?<!\p{L})max(?!\p{L})/giu;

/**
 * What the label of a platform's category says beside the platform: "EN" for "EN · Netflix",
 * "Kids" for "Netflix kids".
 */
export const labelBesidesPlatform = (label: string) =>
  label
    .split(' · ')
    .map((part) =>
      part
        .replace(PLATFORM_NAMES, ' ')
        .replace(/[+&–—-]/g, ' ')
        .replace(BLANK_RUNS, ' ')
        .trim(),
    )
    .map((part) => part.replace(LEADING_KIND, ''))
    .filter(Boolean)
    .map((part) => part.slice(0, 1).toUpperCase() + part.slice(1))
    .join(' · ');

/** "French", as it begins a line. Undefined for codes that are no language, such as "vostfr". */
function languageName(language: string, uiLanguage: string) {
  const names = new Intl.DisplayNames([uiLanguage], { type: 'language', fallback: 'none' });
  const name = names.of(language === 'br' ? 'pt-BR' : language);
  return name && name.slice(0, 1).toLocaleUpperCase(uiLanguage) + name.slice(1);
}

/** The labels of categories that stand in one list. What most of them begin with is left out. */
export function labelCategories<Category extends Exclude<NamedCategory, string>>(
  categories: readonly Category[],
) {
  const prefix = dominantCategoryPrefix(categories);
  return categories.map((category) => ({ ...category, label: categoryDisplayLabel(category, prefix) }));
}

const ARABIC = /[\u0600-\u06ff]/;
const isLatinPart = (part: string) => !ARABIC.test(part) && /[A-Za-zÀ-ÿ]/.test(part);

const escapeRegExp = (text: string) => text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');

const stripCategoryPrefix = (name: string, prefix: string) =>
  name.replace(
    new RegExp(`^[\\s|\\[(]*${escapeRegExp(prefix)}(?![A-Za-zÀ-ÿ0-9])[\\s|\\])\\:\\-–—]*`, 'i'),
    '',
  );

const UPPER_CASE_WORDS =
  '4k hdr10 hdr uhd fhd hd sd sdr imax 3d hevc vostfr vost vff vf tv vod ppv xxx'.split(' ');
/** Only in names that are written in capitals; in others "Ma" is a word. */
const ABBREVIATIONS =
  'dz ma tn usa uk bbc itv cnn nbc cbs abc pbs ard zdf rtl rai rtp tvn nba nfl nhl mlb ufc wwe f1 dj'.split(
    ' ',
  );
const BRANDS = [
  'Dolby Vision',
  'Prime Video',
  'Apple TV',
  'Disney+',
  'Canal+',
  'Paramount+',
  'Netflix',
  'Disney',
  'Marvel',
  'Amazon',
  'Paramount',
  'HBO',
  'Max',
  'DC',
  'Oscar',
  'IMDb',
];
const spellingsOf = (words: readonly string[]) =>
  words.map((spelling) => ({
    spelling,
    pattern: new RegExp(
      `(?<![\\p{L}\\p{N}])${escapeRegExp(spelling.toLowerCase())}(?![\\p{L}\\p{N}])`,
      'giu',
    ),
  }));
const SPELLINGS = spellingsOf([...UPPER_CASE_WORDS.map((word) => word.toUpperCase()), ...BRANDS]);
const SPELLINGS_IN_CAPITALS = spellingsOf(ABBREVIATIONS.map((word) => word.toUpperCase()));
/** "(EN)" */
const CODE_IN_BRACKETS = /(?<=[([])\p{L}{2,4}(?=[)\]])/gu;

/** Only names that are written in capitals are lowered: "New York Stories" stays as it is. */
function prettifyCategoryPart(part: string) {
  const tidy = replaceGroups(
    part.trim().replace(/(?<!\s)\s*(?<!!)!+$/, ''),
    '()',
    (group) => `(${group.trim()})`,
  ).replace(BLANK_RUNS, ' ');
  const isInCapitals = !/\p{Ll}{2}/u.test(tidy);
  // What is left of "İ" is a dot.
  let text = isInCapitals ? tidy.toLowerCase().replaceAll('i\u0307', 'i') : tidy;
  if (['sc fiction', 'sci-fi', 'sci fi'].includes(text.toLowerCase())) text = 'science-fiction';
  text = text.slice(0, 1).toUpperCase() + text.slice(1);
  for (const { pattern, spelling } of isInCapitals ? [...SPELLINGS, ...SPELLINGS_IN_CAPITALS] : SPELLINGS)
    text = text.replace(pattern, spelling);
  return text.replace(CODE_IN_BRACKETS, (word) =>
    COUNTRY_CODES.has(word.toUpperCase()) ? word.toUpperCase() : word,
  );
}
