import { mergeCategoriesByName, splitCategoryIds } from './category_merging.ts';
import { isAdultCategory } from './genre_words.ts';

interface NamedCategory {
  /** That of a merged category lists all of its ids: "3,9". */
  readonly id: string;
  readonly name: string;
}

/** The categories of one list that a viewer does not see, and what they hide. */
export class HiddenIds {
  readonly #ids: ReadonlySet<string>;
  readonly #adultIds: ReadonlySet<string>;

  /**
   * `chosen` are the ids that the viewer has hidden. A merged category is hidden whole, with the ids that it has
   * gained since.
   */
  constructor(chosen: ReadonlySet<string>, categories: readonly NamedCategory[]) {
    const merged = categories
      .map(({ id, name }) => ({ ids: splitCategoryIds(id), name }))
      .filter(({ ids }) => ids.some((id) => chosen.has(id)));
    this.#ids = new Set([...chosen, ...merged.flatMap(({ ids }) => ids)]);
    // Until the names are known, any of them may be for adults.
    this.#adultIds =
      categories.length === 0
        ? this.#ids
        : new Set(merged.filter(({ name }) => isAdultCategory(name)).flatMap(({ ids }) => ids));
  }

  /** The same for categories as the provider lists them, before those of one name are merged. */
  static inList(chosen: ReadonlySet<string>, categories: readonly NamedCategory[]) {
    const rows = categories.flatMap(({ id, name }) =>
      // The viewer cannot choose one without a name.
      name.trim() ? { category_id: id, category_name: name } : [],
    );
    const merged = mergeCategoriesByName(rows);
    return new HiddenIds(
      chosen,
      merged.map(({ category_id, category_name }) => ({ id: category_id, name: category_name })),
    );
  }

  has(id: string) {
    return this.#ids.has(id);
  }

  /**
   * An entry is hidden when all of its categories are, and one for adults as soon as one of them is, also when
   * the provider files it under "New" as well.
   */
  hides(categoryIds: readonly string[], isAdult = false) {
    if (!categoryIds.some((id) => this.#ids.has(id))) return false;
    return isAdult || categoryIds.some((id) => this.#adultIds.has(id)) || this.hidesAll(categoryIds);
  }

  /** The same for one version of an entry that is shown. */
  hidesAll(categoryIds: readonly string[]) {
    return categoryIds.length > 0 && categoryIds.every((id) => this.#ids.has(id));
  }
}
