import { categoryIdsOfVersion } from '#provider/catalogue/item_categories.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { categoryLanguage } from '#text/category_names.ts';
import type { ListedVersion } from '#text/language_rank.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';

/** Languages by category id, without the categories that name none. */
export type CategoryLanguages = ReadonlyMap<string, string>;

/** Several categories can have been merged into one, whose id lists theirs. */
export const languagesOfCategories = (categories: readonly Category[]): CategoryLanguages =>
  new Map(
    categories.flatMap((category) => {
      const language = categoryLanguage(category);
      return language === null ? [] : splitCategoryIds(category.id).map((each) => [each, language] as const);
    }),
  );

/** The title as a category's list hands it over. "Watch" then plays what lies in that category. */
export const openedIn = <Title extends CatalogueTitle>(title: Title, categoryIds: string): Title => ({
  ...title,
  openedIn: categoryIds,
});

/** Whether the title has been opened in the category of that version. */
export function isOpenedVersion(title: CatalogueTitle, version: CatalogueTitle['versions'][number]) {
  const opened = splitCategoryIds(title.openedIn ?? null);
  return categoryIdsOfVersion(title, version).some((id) => opened.includes(id));
}

/** The title's versions in their order. A light list has only the name of the title. */
export function listedVersionsOf(title: CatalogueTitle, languages: CategoryLanguages): ListedVersion[] {
  const { rawName, name, rawNames, versions } = title;
  const names = rawNames.length > 0 ? rawNames : [rawName ?? name];
  return names.map((each, at) => {
    const id = categoryIdsOfVersion(title, versions[at]).find((category) => languages.has(category));
    return { name: each, categoryLanguage: (id && languages.get(id)) ?? null };
  });
}
