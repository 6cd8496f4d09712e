import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import {
  asWritten,
  categoryLanguage,
  categoryLanguagePrefix,
  codeAlone,
  dominantCategoryPrefix,
  type NamedCategory,
  plainCategoryName,
} from './category_names.ts';
import { languageRank } from './language_rank.ts';
import { CLEAR_CODES, isCountryOrLanguage, marksOf } from './name_marks.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { rememberWords } from './remembered_words.ts';
import { tidyName } from './tidy_name.ts';

/**
 * What a category may be called, from the shortest to what its provider writes. Those of a list that would be
 * called alike take the next one.
 */
type Spellings = readonly string[];

/**
 * Returns what each category of a list is called on screen: "FR| ★ NETFLIX FHD ★" is "FR · Netflix FHD", or
 * "Netflix FHD" when most begin with "FR". Pass the hidden ones too, so that hiding one renames no other.
 */
export function labelCategories<Category extends NamedCategory>(categories: readonly Category[]) {
  const prefix = dominantCategoryPrefix(categories);
  return tellApart(categories, (category) => spellingsOf(category, prefix));
}

/**
 * The same as titles of rows: "Drama" for "EN | SERIES DRAMA", and "French" for "FR | FILMS". Of other languages
 * than the viewer's and that of most categories, the code stays in front.
 */
export function labelCategoryRows<Category extends NamedCategory>(
  categories: readonly Category[],
  uiLanguage: string,
) {
  const prefix = dominantCategoryPrefix(categories);
  return tellApart(categories, (category) => rowSpellingsOf(category, uiLanguage, prefix));
}

function tellApart<Category extends NamedCategory>(
  categories: readonly Category[],
  spell: (category: Category) => Spellings,
) {
  const named = categories.map((category) => ({
    name: asWritten(category),
    spellings: spell(category),
    at: 0,
  }));
  const labelOf = ({ spellings, at }: (typeof named)[0]) => spellings[Math.min(at, spellings.length - 1)]!;
  const longest = Math.max(0, ...named.map(({ spellings }) => spellings.length));
  for (let at = 1; at < longest; at++) {
    const alike = new Map<string, typeof named>();
    for (const each of named) {
      const key = labelOf(each).toLowerCase();
      if (!alike.get(key)?.push(each)) alike.set(key, [each]);
    }
    for (const group of alike.values())
      if (new Set(group.map(({ name }) => name)).size > 1) for (const each of group) each.at = at;
  }
  const labels = new Map(categories.map((category, at) => [category, labelOf(named[at]!)]));
  return (category: Category) => labels.get(category) ?? spell(category)[0]!;
}

function spellingsOf(category: NamedCategory, dominantPrefix: string | null): Spellings {
  const written = asWritten(category);
  const text = plainCategoryName(written).trim();
  const code = codeAlone(text);
  if (code) return [code, written];
  const prefix = prefixOf(text, dominantPrefix);
  const parts = (prefix ? withoutPrefix(text, prefix) : text)
    .split('|')
    .flatMap((part) => prettyPart(part) ?? []);
  // A name given in two scripts is shown in one. "FILMES | 2021" has one.
  const latin = parts.some(isLatinName) ? parts.filter((part) => !isInOtherScript(part)) : parts;
  const start = prefix ? [prefix] : [];
  // "VOD" of "VOD | FR | Action"
  const whole = unifyDividers(plainCapitals(written)).trim();
  const kind = whole.endsWith(text) ? prettyPart(whole.slice(0, -text.length)) : null;
  const spellings = [
    [...(prefix === dominantPrefix ? [] : start), ...latin],
    [...start, ...latin],
    [...(kind ? [kind] : []), ...start, ...parts],
  ];
  return [...spellings.map((words) => words.join(' · ') || written), written];
}

/**
 * The code in front of a category's name. Among many that begin with another one it may be a
 * word: "IN CINEMAS".
 */
function prefixOf(name: string, dominantPrefix: string | null) {
  const prefix = categoryLanguagePrefix(name);
  const isWord = dominantPrefix !== null && /^(?:IN|NO|SO|BE|IT|DE|ES|LAT|CA)\s+[^\s|:–—-]/i.test(name);
  return prefix !== dominantPrefix && isWord ? null : prefix;
}

const ARABIC = /[\u0600-\u06ff]/;
const isLatinPart = (part: string) => !ARABIC.test(part) && /[A-Za-zÀ-ÿ]/.test(part);
const isInOtherScript = (part: string) => /\p{L}/u.test(part) && !isLatinPart(part);
/** More than "EG" or "VOD 4K". */
const isLatinName = (part: string) =>
  isLatinPart(part) &&
  part
    .split(' ')
    .some(
      (word) =>
        /\p{L}{3}/u.test(word) &&
        !/^(?:vod|vip)$/i.test(word) &&
        !isCountryOrLanguage(word) &&
        !marksOf(word)?.some(({ quality }) => quality),
    );

/** The kind that a tab of films or of series need not say. It stays in "Films de Noël". */
const LEADING_KIND =
  /^(?:vod|s[ée]ries?|films?|filmes|movies?|pel[ií]culas?|dizi)(?:$| · |\s+(?!(?:de|du|des|d|of|for|with|to|para|con|com|en|em|y|e|et|and|the|le|la)(?![\p{L}\p{N}]))(?=\p{L}))/iu;

function rowSpellingsOf(
  category: NamedCategory,
  uiLanguage: string,
  dominantPrefix: string | null,
): Spellings {
  const code = categoryLanguagePrefix(category) ?? codeAlone(plainCategoryName(asWritten(category)));
  const language = code && categoryLanguage(code);
  const isOwn = language !== null && languageRank({ name: '', categoryLanguage: language }, uiLanguage) === 0;
  const spellings = spellingsOf(category, isOwn ? code : dominantPrefix);
  const [label = ''] = spellings;
  const start = `${code} · `;
  const said = label === code ? '' : label.startsWith(start) ? label.slice(start.length) : label;
  const rest = said.replace(LEADING_KIND, '');
  if (rest === '') return [(language && languageName(language, uiLanguage)) || label, ...spellings];
  const title = rest
    .split(' · ')
    .flatMap((part) => prettyPart(part) ?? [])
    .join(' · ');
  return [(label.startsWith(start) ? start : '') + title, (code ? start : '') + title, ...spellings];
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

const escapeRegExp = (text: string) => text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');

const prefixPattern = rememberWords(
  (prefix) => new RegExp(`^[\\s|\\[(]*${escapeRegExp(prefix)}(?![A-Za-zÀ-ÿ0-9])[\\s|\\])\\:\\-–—]*`, 'i'),
);
const withoutPrefix = (name: string, prefix: string) => name.replace(prefixPattern(prefix), '');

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
const patternsOf = (words: readonly string[]) =>
  words.map((spelling) => ({
    spelling,
    word: spelling.toLowerCase(),
    pattern: new RegExp(
      `(?<![\\p{L}\\p{N}])${escapeRegExp(spelling.toLowerCase())}(?![\\p{L}\\p{N}])`,
      'giu',
    ),
  }));
const SPELLINGS = patternsOf([...UPPER_CASE_WORDS.map((word) => word.toUpperCase()), ...BRANDS]);
const SPELLINGS_IN_CAPITALS = patternsOf(ABBREVIATIONS.map((word) => word.toUpperCase()));
/** "(EN)" */
const CODE_IN_BRACKETS = /(?<=[([])\p{L}{2,4}(?=[)\]])/gu;

/** Null when the part says nothing. Only what is written in capitals is lowered: "New York Stories" stays as it is. */
const prettyPart = rememberWords((part: string) => {
  const name = tidyName(part.replace(/(?<!\s)\s*(?<!!)!+\s*$/, ''))?.replace(/^[([]([^()[\]]*)[)\]]$/, '$1');
  if (!name) return null;
  if (isCountryOrLanguage(name) || /^[A-Z]{2}$/.test(name)) return name;
  const tidy = replaceGroups(name, '()', (group) => `(${group.trim()})`);
  const isInCapitals = !/\p{Ll}{2}/u.test(tidy);
  // What is left of "İ" is a dot.
  let text = isInCapitals ? tidy.toLowerCase().replaceAll('i\u0307', 'i') : tidy;
  if (['sc fiction', 'sci-fi', 'sci fi'].includes(text.toLowerCase())) text = 'science-fiction';
  // Georgian has capitals, but no sentence begins with one.
  if (!/^\p{Script=Georgian}/u.test(text)) text = text.slice(0, 1).toUpperCase() + text.slice(1);
  const lowered = text.toLowerCase();
  // The first use of a pattern takes half a millisecond, and few names need one.
  for (const { pattern, spelling, word } of isInCapitals
    ? [...SPELLINGS, ...SPELLINGS_IN_CAPITALS]
    : SPELLINGS)
    if (lowered.includes(word)) text = text.replace(pattern, spelling);
  return text.replace(CODE_IN_BRACKETS, (word) =>
    CLEAR_CODES.has(word.toUpperCase()) ? word.toUpperCase() : word,
  );
});
