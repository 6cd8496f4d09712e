import type { Category } from '../../sources/catalogue/records.ts';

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
