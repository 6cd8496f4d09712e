import { mainTitleOf } from './main_title.ts';
import { titleLookupKey, wholeTitleKey } from './title_keys.ts';
import { readTitleName } from './title_names.ts';

const NEUTRAL = new Set(['multi', 'vostfr', 'vo']);
const HEAVY_FORMAT = /4K|HDR|DOLBY|3D/;
const UNKNOWN_RANK = 4;
/** Brazilian and European Portuguese. */
const RELATED: Readonly<Record<string, string>> = { pt: 'br', br: 'pt' };

const codeOf = (uiLanguage: string) => {
  const [language = '', region] = uiLanguage.toLowerCase().split('-');
  return region === 'br' ? region : language;
};

/**
 * How well a version suits the language of the application: 0 its own, 2 a related one, 4 unknown, 6 another; one more
 * for formats that many devices show badly. The lowest is best.
 */
export function languageRank(name: string | null | undefined, uiLanguage: string) {
  if (!name) return UNKNOWN_RANK;
  const { languages, quality } = readTitleName(name);
  const own = codeOf(uiLanguage);
  let rank = 6;
  if (languages.includes(own)) rank = 0;
  else if (languages.includes(RELATED[own] ?? '')) rank = 2;
  else if (languages.every((language) => NEUTRAL.has(language))) rank = UNKNOWN_RANK;
  return quality && HEAVY_FORMAT.test(quality) ? rank + 1 : rank;
}

const bestRankOf = (names: readonly string[], uiLanguage: string) =>
  names.length === 0 ? UNKNOWN_RANK : Math.min(...names.map((name) => languageRank(name, uiLanguage)));

/** Item `i` owns the names from `offsets[i]` up to `offsets[i + 1]`: flat lists reach a worker faster than nested ones. */
export interface VariantNames {
  names: string[];
  offsets: Int32Array;
}

export function flattenVariantNames<Item>(
  items: readonly Item[],
  namesOf: (item: Item) => readonly string[],
  fallbackNameOf: (item: Item) => string,
): VariantNames {
  const names: string[] = [];
  const offsets = new Int32Array(items.length + 1);
  items.forEach((item, i) => {
    const own = namesOf(item);
    if (own.length === 0) names.push(fallbackNameOf(item));
    else for (const name of own) names.push(name);
    offsets[i + 1] = names.length;
  });
  return { names, offsets };
}

/**
 * The keys of each title, and the best rank of each item. The second key is empty for a title without a subtitle, the
 * third for one without brackets.
 */
export function rankVariantLanguages({
  titles,
  names,
  offsets,
  uiLanguage,
}: VariantNames & { titles: readonly string[]; uiLanguage: string }) {
  return {
    keys: titles.map(titleLookupKey),
    mainKeys: titles.map((title) => titleLookupKey(mainTitleOf(title))),
    wholeKeys: titles.map((title) => (title.includes('(') ? wholeTitleKey(title) : '')),
    ranks: titles.map((_, i) => bestRankOf(names.slice(offsets[i], offsets[i + 1]), uiLanguage)),
  };
}
