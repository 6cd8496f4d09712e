import type { CatalogueItems } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '../hidden/hidden_categories.ts';

type Item = CatalogueItems[keyof CatalogueItems];

export function categoryIdsOf({ categoryId, categoryIds }: Item): readonly string[] {
  if (categoryIds.length > 0 || !categoryId) return categoryIds;
  // Only some channels have several here, and splitting the ids of 200,000 films takes 280 ms.
  return categoryId.includes(',') ? splitCategoryIds(categoryId) : [categoryId];
}

/** Takes one category id or a comma-separated list. */
export function isInCategories(ids: string) {
  const wanted = new Set(ids.split(','));
  return (title: Parameters<typeof categoryIdsOf>[0]) => categoryIdsOf(title).some((id) => wanted.has(id));
}
