import type { CatalogueItems } from './records.ts';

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
