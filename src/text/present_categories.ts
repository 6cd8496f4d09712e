import { splitCategoryIds } from './category_merging.ts';
import { ListedCategories, type NamedCategory } from './hidden_ids.ts';

/**
 * Tells which numbers a category of a former list has by now. One that is gone keeps its number, unless another one has
 * it: then it has none.
 */
export function followCategories(former: readonly NamedCategory[], now: readonly NamedCategory[]) {
  const [before, listed] = [new ListedCategories(former), new ListedCategories(now)];
  return (id: string): readonly string[] => {
    const name = before.withId(id)?.name ?? null;
    const own = name === null ? null : listed.named(name);
    if (name === null || own) return own?.ids ?? [id];
    const other = listed.withId(id);
    const isRenamed = !other?.name || !before.named(other.name);
    return isRenamed ? [id] : [];
  };
}

/** The same for what a page has opened. */
export const presentIds = (ids: string, former: readonly NamedCategory[], now: readonly NamedCategory[]) =>
  former === now ? ids : [...new Set(splitCategoryIds(ids).flatMap(followCategories(former, now)))].join();
