import { splitCategoryIds } from '#features/catalogue';
import type { Category, LiveChannel } from '#sources/catalogue/records.ts';

/** One place of the category navigation; `id` is what `selectLiveCategory` takes. */
export type LiveCategoryEntry =
  | { readonly id: 'recents' | 'favorites' | null; readonly name?: never }
  | { readonly id: string; readonly name: string };

/** Last channels, if there are any, favourites, all channels, then what the provider offers. */
export const liveCategoryEntries = (
  categories: readonly Category[],
  { hasRecents }: { hasRecents: boolean },
): readonly LiveCategoryEntry[] => [
  ...(hasRecents ? [{ id: 'recents' } as const] : []),
  { id: 'favorites' },
  { id: null },
  ...categories,
];

/** By the id of the category. Merged categories have several ids and count each of their channels once. */
export function countChannelsByCategory(
  categories: readonly Category[],
  channels: readonly LiveChannel[],
): ReadonlyMap<string, number> {
  const places = new Map(
    categories.flatMap(({ id }, index) => splitCategoryIds(id).map((part) => [part, index] as const)),
  );
  const counts = categories.map(() => 0);
  for (const { categoryId, categoryIds } of channels) {
    const ids = categoryIds.length > 0 ? categoryIds : splitCategoryIds(categoryId);
    const found = new Set(ids.map((id) => places.get(id)));
    for (const index of found) if (index !== undefined) counts[index]!++;
  }
  return new Map(categories.map(({ id }, index) => [id, counts[index]!]));
}

/** What the provider calls the category of a channel; also a hidden one has a name. */
export const categoryNameOf = ({ categoryId }: LiveChannel, categories: readonly Category[]) =>
  categoryId === null
    ? undefined
    : categories.find(({ id }) => id === categoryId || splitCategoryIds(id).includes(categoryId))?.name;
