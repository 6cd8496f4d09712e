import { categoryIdsOf, splitCategoryIds } from '#features/catalogue';
import type { Category, LiveChannel } from '#sources/catalogue/records.ts';

/** One entry of the category navigation. `id` is the argument of `selectLiveCategory`. */
export type LiveCategoryEntry =
  | { readonly id: 'recents' | 'favorites' | null; readonly name?: never }
  | { readonly id: string; readonly name: string };

/** Lists recent channels (if any), favourites, all channels, then the provider's categories. */
export const liveCategoryEntries = (
  categories: readonly Category[],
  { hasRecents }: { hasRecents: boolean },
): readonly LiveCategoryEntry[] => [
  ...(hasRecents ? [{ id: 'recents' } as const] : []),
  { id: 'favorites' },
  { id: null },
  ...categories,
];

/** Returns counts by category id. A merged category counts each of its channels once. */
export function countChannelsByCategory(
  categories: readonly Category[],
  channels: readonly LiveChannel[],
): ReadonlyMap<string, number> {
  const places = new Map(
    categories.flatMap(({ id }, index) => splitCategoryIds(id).map((part) => [part, index] as const)),
  );
  const counts = categories.map(() => 0);
  for (const channel of channels) {
    const found = new Set(categoryIdsOf(channel).map((id) => places.get(id)));
    for (const index of found) if (index !== undefined) counts[index]!++;
  }
  return new Map(categories.map(({ id }, index) => [id, counts[index]!]));
}
