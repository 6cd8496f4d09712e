import { categoryIdsOf } from '#features/catalogue';
import type { Category, LiveChannel } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '#text/category_merging.ts';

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
