import { addTo } from '#core/add_to.ts';
import type { SlicedWork } from '#core/time_slices.ts';
import { categoryIdsOf } from '#provider/catalogue/item_categories.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import type { CatalogueTitle } from './title_index.ts';

const TITLES_IN_A_STEP = 2000;

/** Finds the titles of a category without walking the whole list again. */
export class ListedCategories<Title extends CatalogueTitle> {
  readonly #places = new Map<string, number[]>();

  private constructor(private readonly titles: readonly Title[]) {}

  static *read<Title extends CatalogueTitle>(titles: readonly Title[]): SlicedWork<ListedCategories<Title>> {
    const categories = new ListedCategories(titles);
    for (let at = 0; at < titles.length; at++) {
      if (at % TITLES_IN_A_STEP === 0) yield;
      for (const id of categoryIdsOf(titles[at]!)) addTo(categories.#places, id, at);
    }
    return categories;
  }

  /** `ids` is one category id or a comma-separated list. The titles are in the order of the list. */
  titlesOf(ids: string): readonly Title[] {
    const places = splitCategoryIds(ids).map((id) => this.#places.get(id) ?? []);
    const sorted = places.length > 1 ? [...new Set(places.flat())].sort((a, b) => a - b) : places.flat();
    return sorted.map((at) => this.titles[at]!);
  }
}
