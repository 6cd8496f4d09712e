import type { Category } from '#provider/catalogue/records.ts';
import { categoryMergeKey, splitCategoryIds } from '#text/category_merging.ts';

/** Finds the ids of a list's categories by name. Providers give their numbers away, and names stay. */
export class CategoriesByName {
  readonly #keys = new Map<string, string>();
  readonly #ids = new Map<string, string[]>();
  readonly #names = new Map<string, string>();

  constructor(categories: readonly Category[]) {
    for (const { id: text, name } of categories) {
      const key = categoryMergeKey(name);
      for (const id of splitCategoryIds(text)) {
        this.#keys.set(id, key);
        this.#names.set(id, name);
        this.#ids.set(key, [...(this.#ids.get(key) ?? []), id]);
      }
    }
  }

  nameOf(id: string) {
    return this.#names.get(id);
  }

  /**
   * The ids under which a category is listed now that had this id and name. If no category is called so any more, it was
   * renamed and keeps its id, unless `former`, the list before, had the new name under another id.
   */
  presentIdsOf(id: string, name: string, former: CategoriesByName): readonly string[] {
    const key = categoryMergeKey(name);
    const present = this.#keys.get(id);
    if (present === key) return [id];
    const moved = this.#ids.get(key);
    if (moved) return moved;
    const others = present === undefined ? undefined : former.#ids.get(present);
    return others && !others.includes(id) ? [] : [id];
  }

  idsOf(name: string): readonly string[] {
    return this.#ids.get(categoryMergeKey(name)) ?? [];
  }
}
