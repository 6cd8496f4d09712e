import type { Category } from '#provider/catalogue/records.ts';
import { categoryLanguagePrefix } from '#text/category_names.ts';

export interface CategoryGroup {
  readonly code: string;
  readonly categories: readonly Category[];
}

/**
 * Groups by the language or country in front of the names, largest first. Empty when
 * grouping would add nothing.
 */
export function groupCategoriesByLanguage(categories: readonly Category[]): CategoryGroup[] {
  const byCode = new Map<string, Category[]>();
  for (const category of categories) {
    const code = languageCodeOf(category);
    if (code && !byCode.get(code)?.push(category)) byCode.set(code, [category]);
  }
  const groups = Array.from(byCode, ([code, members]) => ({ code, categories: members }));
  if (groups[0]?.categories.length === categories.length) return [];
  return groups.sort((a, b) => b.categories.length - a.categories.length);
}

function languageCodeOf(category: Category) {
  const prefix = categoryLanguagePrefix(category);
  const { name } = category;
  if (prefix) return prefix === 'ARAB' ? 'AR' : prefix;
  return /[\u0600-\u06ff]/.test(name) && !/[A-Za-z\u00c0-\u00ff]/.test(name) ? 'AR' : null;
}
