import { BLANK_RUNS } from './blanks.ts';
import { CLEAR_CODES } from './name_marks.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { nonEmptyText, type Row } from './row_values.ts';
import { tidyName } from './tidy_name.ts';

const QUALITY_WORDS =
  /\b(FHD\+|SD|HD|FHD|FULL[\s-]?HD|[48]K|UHD|LOW|LQ|RAW|\d{3,4}P|\d{2,3} ?FPS|H\.?265|HEVC|H\.?264|AVC|BACK\s*UP|BKP|SECOURS)(?![A-Za-z0-9])/gi;
const REMARKS = /[([](?:B|GEO[ -]?BLOCKED|NOT 24\/7)[)\]]/gi;
const withoutQuality = (name: string) => name.replace(REMARKS, ' ').replace(QUALITY_WORDS, ' ');

const KIND_AND_CODE =
  /^[\s|]*(?:VOD|V|SRS|S|SERIES?|SÉRIES?|FILMS?|MOVIES?)\s*[|:–—-][\s|]*(?=([A-Z]{2,4})\s*(?:[|:–—-]|$))/i;

/** The name as it is merged. Which ids are joined is stored with the hidden categories, so it stays as it is. */
function mergedText(name: string) {
  const text = unifyDividers(plainCapitals(name));
  const code = KIND_AND_CODE.exec(text)?.[1]?.toUpperCase();
  return withoutQuality(code && CLEAR_CODES.has(code) ? text.replace(KIND_AND_CODE, '') : text)
    .replaceAll('|', ' ')
    .replace(/(^|\s)[/-]+(?=\s|$)/g, ' ')
    .replace(/\(\s*\)|\[\s*\]/g, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();
}

/** Categories with the same key are one: "FILMS FHD" and "Films 4K". */
export const categoryMergeKey = (name: string) => (mergedText(name) || name.trim()).toLowerCase();

/** Without what the quality words leave behind: "FILMS 4K/3D", "Films ( HD vostfr )". */
const withoutHoles = (text: string) =>
  tidyName(
    (tidyName(text) ?? '')
      .replace(/(?<!\S)\/+|(?<!\/)\/+(?!\S)/g, ' ')
      .replace(/\(\s+/g, '(')
      .replace(/(?<!\s)\s+\)/g, ')'),
  );

/** The name of a category without quality and backup words, as shown for categories merged into one. */
export const cleanCategoryName = (name: string) => withoutHoles(mergedText(name)) ?? name;

/** The same for categories that stay apart: where two would be called alike, the provider's names are kept. */
export function cleanCategoryNames(names: readonly string[]): ReadonlyMap<string, string> {
  const counts = new Map<string, number>();
  for (const name of names.map(cleanCategoryName)) counts.set(name, (counts.get(name) ?? 0) + 1);
  return new Map(
    names.map((name) => [name, counts.get(cleanCategoryName(name)) === 1 ? cleanCategoryName(name) : name]),
  );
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
    const divided = isOnlyQuality ? null : withoutHoles(withoutQuality(unifyDividers(plainCapitals(name))));
    return {
      category_id: [...ids].join(','),
      category_name: shown,
      ...(divided !== null && divided !== shown && { divided_name: divided }),
    };
  });
}

/** Merged categories carry all of their ids: "3, 9". */
export const splitCategoryIds = (text: string | null) =>
  (text ?? '')
    .split(',')
    .map((id) => id.trim())
    .filter(Boolean);
