import type { CatalogueItems } from '#sources/catalogue/records.ts';

type Item = CatalogueItems[keyof CatalogueItems];

const NONE: readonly string[] = [];

export const categoryIdsOf = ({ categoryId, categoryIds }: Item): readonly string[] =>
  categoryIds.length > 0 ? categoryIds : categoryId ? [categoryId] : NONE;

/** Returns `item` with the categories of `other` added, for lists that are loaded category by category. */
export const inCategoriesOf = <One extends Item>(item: One, other: Item): One => ({
  ...item,
  categoryIds: [...new Set([item, other].flatMap(categoryIdsOf))],
});
