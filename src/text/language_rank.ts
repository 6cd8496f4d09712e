import { mainTitleOf } from './main_title.ts';
import { splitLeadingTags, titleLookupKey } from './title_keys.ts';

interface LanguageTags {
  own: readonly string[];
  /** Tags of a closely related language, such as Brazilian and European Portuguese. */
  related: readonly string[];
}
const PORTUGUESE = ['pt', 'por'];
const BRAZILIAN = ['br', 'ptbr'];
const FRENCH = ['fr', 'vf', 'vff', 'vfq', 'vfi', 'qc', 'french', 'truefrench'];

const NEUTRAL_TAGS = new Set(
  'vo vost vostfr stfr st leg sub multi 4k uhd dv hdr hlg 3d imax nf amzn dsnp atvp hbo hmax web'.split(' '),
);
const HEAVY_FORMATS = new Set(['4k', 'uhd', 'dv', 'hdr', 'hlg']);
const NO_NAME_RANK = 4;

function tagsOfLanguage(uiLanguage: string): LanguageTags {
  const [language, region] = uiLanguage.toLowerCase().split('-');
  if (language === 'fr') return { own: FRENCH, related: [] };
  if (language === 'en') return { own: ['en', 'eng', 'us', 'uk'], related: [] };
  if (language === 'es') return { own: ['es', 'esp', 'spa', 'cast', 'lat', 'latino'], related: [] };
  if (language !== 'pt') return { own: [], related: [] };
  return region === 'br' ? { own: BRAZILIAN, related: PORTUGUESE } : { own: PORTUGUESE, related: BRAZILIAN };
}

/**
 * How well a version suits the language of the application: 0 its own, 2 a related one, 4 unknown, 6 another; one more
 * for formats that many devices show badly. The lowest is best.
 */
export const languageRank = (name: string | null | undefined, uiLanguage: string) =>
  rankFor(name, tagsOfLanguage(uiLanguage));

function rankFor(name: string | null | undefined, { own, related }: LanguageTags) {
  if (!name) return NO_NAME_RANK;
  const text = name.toLowerCase();
  const tags = splitLeadingTags(text).tags || otherLeadingTag(text);
  const words = tags.split(/[^A-Za-z0-9]+/).filter(Boolean);
  const isHeavy =
    words.some((word) => HEAVY_FORMATS.has(word)) || /(?:^|[^a-z0-9])(?:4k|uhd|2160p)(?![a-z0-9])/.test(text);
  let rank = 6;
  if (words.some((word) => own.includes(word))) rank = 0;
  else if (words.some((word) => related.includes(word))) rank = 2;
  else if (words.every((word) => NEUTRAL_TAGS.has(word))) rank = 4;
  return isHeavy ? rank + 1 : rank;
}

function otherLeadingTag(text: string) {
  const tag =
    /^\s*(?:\[([^\]]{1,12})\]|(vf|vff|vfq|fr|en|eng|us|uk|es|esp|it|de|pt|br|nl|pl|tr|ar|multi|vostfr|vost|vo)\s*[|\-:]\s)/.exec(
      text,
    );
  return tag?.[1] ?? tag?.[2] ?? '';
}

const bestRankFor = (names: readonly string[], tags: LanguageTags) =>
  names.length === 0 ? NO_NAME_RANK : Math.min(...names.map((name) => rankFor(name, tags)));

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

/** The keys of each title, the second one empty for a title without a subtitle, and the best rank of each item. */
export function rankVariantLanguages({
  titles,
  names,
  offsets,
  uiLanguage,
}: VariantNames & { titles: readonly string[]; uiLanguage: string }) {
  const tags = tagsOfLanguage(uiLanguage);
  return {
    keys: titles.map(titleLookupKey),
    mainKeys: titles.map((title) => titleLookupKey(mainTitleOf(title))),
    ranks: titles.map((_, i) => bestRankFor(names.slice(offsets[i], offsets[i + 1]), tags)),
  };
}
