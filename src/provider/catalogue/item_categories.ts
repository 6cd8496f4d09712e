import { splitCategoryIds } from '#text/category_merging.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import type { CatalogueItems, Category } from './records.ts';

type Item = CatalogueItems[keyof CatalogueItems];
type Title = CatalogueItems['movie' | 'series'];

/** Films in a single category have no list of them. */
export const categoryIdsOf = ({ categoryId, categoryIds }: Item): readonly string[] =>
  categoryIds.length > 0 || !categoryId ? categoryIds : [categoryId];

/** The categories in which the provider lists that version of the title. */
export const categoryIdsOfVersion = (title: Title, version: Title['versions'][number] | undefined) =>
  version?.categoryIds ?? categoryIdsOf(title);

/** Takes one category id or a comma-separated list. */
export function isInCategories(ids: string) {
  const wanted = new Set(ids.split(','));
  return (title: Parameters<typeof categoryIdsOf>[0]) => categoryIdsOf(title).some((id) => wanted.has(id));
}

/** Many lists say only by the names of their categories what is for adults. Any of an item's categories counts. */
export function isForAdultsIn(categories: readonly Category[]) {
  const named = categories.filter(({ name }) => isAdultCategory(name));
  const ids = new Set(named.flatMap(({ id }) => splitCategoryIds(id)));
  return (item: Item) => ('isAdult' in item && item.isAdult) || categoryIdsOf(item).some((id) => ids.has(id));
}
