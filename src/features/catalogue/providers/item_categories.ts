import type { CatalogueItems } from '#sources/catalogue/records.ts';

type Item = CatalogueItems[keyof CatalogueItems];

const NONE: readonly string[] = [];

export const categoryIdsOf = ({ categoryId, categoryIds }: Item): readonly string[] =>
  categoryIds.length > 0 ? categoryIds : categoryId ? [categoryId] : NONE;

/** For lists that come category by category: the item that is there already now stands in those of the other, too. */
export const inCategoriesOf = <One extends Item>(item: One, other: Item): One => ({
  ...item,
  categoryIds: [...new Set([item, other].flatMap(categoryIdsOf))],
});
