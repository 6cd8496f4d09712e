import { categoryIdsOf } from '#provider/catalogue/item_categories.ts';
import { splitCategoryIds } from '../hidden/hidden_categories.ts';
import type { CatalogueTitle } from './title_index.ts';

/** Finds the titles of a category without walking the whole list again. */
export class ListedCategories<Title extends CatalogueTitle> {
  readonly #places = new Map<string, number[]>();

  constructor(private readonly titles: readonly Title[]) {
    for (const [at, title] of titles.entries())
      for (const id of categoryIdsOf(title)) {
        const places = this.#places.get(id);
        if (places) places.push(at);
        else this.#places.set(id, [at]);
      }
  }

  /** `ids` is one category id or a comma-separated list. The titles are in the order of the list. */
  titlesOf(ids: string): readonly Title[] {
    const places = splitCategoryIds(ids).map((id) => this.#places.get(id) ?? []);
    const sorted = places.length > 1 ? [...new Set(places.flat())].sort((a, b) => a - b) : places.flat();
    return sorted.map((at) => this.titles[at]!);
  }
}
