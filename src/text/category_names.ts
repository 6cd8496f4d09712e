import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { languageRank } from './language_rank.ts';
import { languageOfCode } from './name_marks.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { platformOfCategoryName } from './platforms.ts';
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
/** "VOD | FR | ACTION" and "V|FR" are listed among films. Without a divider, "DE" in "FILMS DE NOËL" is a word. */
const KIND = /^[\s|]*(?:VOD|V|SRS|S|SERIES?|SÉRIES?|FILMS?|MOVIES?)\s*[|:–—-][\s|]*/i;
const KIND_AND_CODE = new RegExp(`${KIND.source}(?<code>[A-Z]{2,4})\\s*(?:[|:–—-]|$)`, 'i');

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

/** Categories of one name become one, whose id lists all of theirs: "3,9". */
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
    return { category_id: [...ids].join(','), category_name: isOnlyQuality ? name.trim() : clean };
  });
}

const withoutQuality = (name: string) =>
  plainText(name)
    .replace(REMARKS, ' ')
    .replace(QUALITY_WORDS, ' ')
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

/** The country or language code in front of a name: "FR" of "FR | Action". */
export function categoryLanguagePrefix(name: string) {
  const code = /^[\s|[(]*([A-Za-z]{2,4}(?:-[A-Za-z]{2})?)(?![A-Za-zÀ-ÿ0-9])[\s|\]):\-–—]+(?=\S)/
    .exec(plainText(name))?.[1]
    ?.toUpperCase();
  return code !== undefined && COUNTRY_CODES.has(code) ? code : null;
}

/** The language that a category names, which is that of its films and series: "fr" for "FR| COMÉDIE". */
export function categoryLanguage(name: string) {
  const code = categoryLanguagePrefix(name) ?? codeOf(plainText(name));
  const words = plainText(name)
    .split(/[^\p{L}]+/u)
    .filter((word) => word.length >= SHORTEST_LANGUAGE_WORD);
  for (const word of [code ?? '', ...words]) {
    const language = languageOfCode(word);
    if (language) return language;
  }
  return null;
}

/** Shorter words also mean something else: "Films de Noël". */
const SHORTEST_LANGUAGE_WORD = 5;

const COMMON_SHARE = 0.6;

/** Returns the prefix that so many categories share that it carries no information. */
export function dominantCategoryPrefix(names: readonly string[]) {
  const counts = new Map<string, number>();
  for (const name of names) {
    const prefix = categoryLanguagePrefix(name);
    if (prefix) counts.set(prefix, (counts.get(prefix) ?? 0) + 1);
  }
  const [top] = [...counts].sort((a, b) => b[1] - a[1]);
  return names.length >= 2 && top && top[1] >= names.length * COMMON_SHARE ? top[0] : null;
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
  return /R[ÉE]CEMMENT|AJOUT|NOUVEAU|COUP DE C|S[ÉE]LECTION|BOX OFFICE|OSCAR|FIN D|POPULAIRE|(?<![A-Z])TOP(?![A-Z])|TENDANCE|ADDED|(?<![A-Z])NEW(?![A-Z])|LATEST/.test(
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
export function categoryDisplayLabel(name: string, dominantPrefix: string | null) {
  const trimmed = plainText(name).trim();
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
  // A name given in two scripts is shown in one.
  const latinParts = parts.filter(isLatinPart);
  const shown = (latinParts.length > 0 ? latinParts : parts).map(prettifyCategoryPart).filter(Boolean);
  return [...(ownPrefix ? [ownPrefix] : []), ...shown].join(' · ') || trimmed;
}

/** The code of a category among many that begin with another one. It is kept, unless it may be a word: "IN CINEMAS". */
function otherPrefix(name: string, dominantPrefix: string | null) {
  const prefix = categoryLanguagePrefix(name);
  const isWord = dominantPrefix !== null && /^(?:IN|NO|SO|BE|IT|DE|ES|LAT|CA)\s+[^\s|:–—-]/i.test(name);
  return prefix === dominantPrefix || isWord ? null : prefix;
}

/** The kind that a tab of films or of series need not say. It stays in "Films de Noël". */
const LEADING_KIND =
  /^(?:vod|s[ée]ries?|films?|filmes|movies?|pel[ií]culas?|dizi)(?:$|\s+(?!(?:de|du|des|d|of|for|with|to|para|con|com|en|em|y|e|et|and|the|le|la)(?![\p{L}\p{N}]))(?=\p{L}))/iu;

/**
 * What a viewer calls a category as the title of a row: "Drama" for "EN | SERIES DRAMA", and "French" for "FR | FILMS". Of
 * other languages than the viewer's and that of most categories, the code stays in front.
 */
export function categoryTitle(name: string, uiLanguage: string, dominantPrefix: string | null) {
  const code = categoryLanguagePrefix(name) ?? codeOf(plainText(name));
  const language = code && categoryLanguage(code);
  const isOwn = language !== null && languageRank({ name: '', categoryLanguage: language }, uiLanguage) === 0;
  const label = categoryDisplayLabel(name, isOwn ? code : dominantPrefix);
  const start = `${code} · `;
  const said = label === code ? '' : label.startsWith(start) ? label.slice(start.length) : label;
  const rest = said.replace(LEADING_KIND, '');
  if (rest === '') return (language && languageName(language, uiLanguage)) || label;
  return (label.startsWith(start) ? start : '') + categoryDisplayLabel(rest, null);
}

/** "French", as it begins a line. Undefined for codes that are no language, such as "vostfr". */
function languageName(language: string, uiLanguage: string) {
  const names = new Intl.DisplayNames([uiLanguage], { type: 'language', fallback: 'none' });
  const name = names.of(language === 'br' ? 'pt-BR' : language);
  return name && name.slice(0, 1).toLocaleUpperCase(uiLanguage) + name.slice(1);
}

/** The labels of categories that stand in one list. What most of them begin with is left out. */
export function labelCategories<Category extends { name: string }>(categories: readonly Category[]) {
  const prefix = dominantCategoryPrefix(categories.map(({ name }) => name));
  return categories.map((category) => ({ ...category, label: categoryDisplayLabel(category.name, prefix) }));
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
  '4k hdr10 hdr uhd fhd hd sd sdr imax 3d vostfr vost vff vf tv dz ma tn usa uk xxx'.split(' ');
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
const SPELLINGS = [...UPPER_CASE_WORDS.map((word) => word.toUpperCase()), ...BRANDS].map((spelling) => ({
  spelling,
  pattern: new RegExp(`(?<![\\p{L}\\p{N}])${escapeRegExp(spelling.toLowerCase())}(?![\\p{L}\\p{N}])`, 'giu'),
}));

function prettifyCategoryPart(part: string) {
  let text = replaceGroups(
    part.trim().replace(/(?<!\s)\s*(?<!!)!+$/, ''),
    '()',
    (group) => `(${group.trim()})`,
  )
    .replace(BLANK_RUNS, ' ')
    .toLowerCase()
    // What is left of "İ".
    .replaceAll('i\u0307', 'i');
  if (['sc fiction', 'sci-fi', 'sci fi'].includes(text)) text = 'science-fiction';
  text = text.slice(0, 1).toUpperCase() + text.slice(1);
  for (const { pattern, spelling } of SPELLINGS) text = text.replace(pattern, spelling);
  return text;
}
