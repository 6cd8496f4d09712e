import { categoryIdsOf, categoryIdsOfVersion } from '#provider/catalogue/item_categories.ts';
import type { Category, Film, LiveChannel, Series, TitleVersion } from '#provider/catalogue/records.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import { splitCategoryIds } from './hidden_categories.ts';

/** What the viewer's hidden categories hide of one list. */
export class HiddenItems {
  readonly #ids: ReadonlySet<string>;
  readonly #adultIds: ReadonlySet<string>;

  /** A merged category is hidden whole, with the ids that it has gained since. */
  constructor(hidden: ReadonlySet<string>, categories: readonly Category[]) {
    const merged = categories
      .map(({ id, name }) => ({ ids: splitCategoryIds(id), name }))
      .filter(({ ids }) => ids.some((id) => hidden.has(id)));
    this.#ids = new Set([...hidden, ...merged.flatMap(({ ids }) => ids)]);
    // Until the names are known, any of them may be for adults.
    this.#adultIds =
      categories.length === 0
        ? this.#ids
        : new Set(merged.filter(({ name }) => isAdultCategory(name)).flatMap(({ ids }) => ids));
  }

  /**
   * An item is hidden when all of its categories are, and one for adults as soon as one of them is, also when
   * the provider files it under "New" as well.
   */
  hides(item: Film | Series | LiveChannel) {
    const ids = categoryIdsOf(item);
    if (!ids.some((id) => this.#ids.has(id))) return false;
    const isAdult = 'isAdult' in item && item.isAdult;
    return isAdult || ids.some((id) => this.#adultIds.has(id)) || this.#hidesAll(ids);
  }

  /** The title without its hidden versions. The one with the id `ownId` always stays. */
  offered<Title extends Film | Series>(title: Title, ownId?: number): Title {
    const { rawNames } = title;
    const versions: readonly TitleVersion[] = title.versions;
    const places = [...versions.keys()].filter((at) => {
      const version = versions[at]!;
      return version.id === ownId || !this.#hidesAll(categoryIdsOfVersion(title, version));
    });
    // A title that is hidden as a whole can still be opened, for example from the history, with all versions.
    if (places.length === 0 || places.length === versions.length) return title;
    return {
      ...title,
      categoryIds: categoryIdsOf(title).filter((id) => !this.#ids.has(id)),
      versions: places.map((at) => versions[at]),
      rawNames: rawNames.length > 0 ? places.map((at) => rawNames[at]) : rawNames,
    };
  }

  /** The category under which the title is listed: its first one, unless that is hidden. */
  categoryOf(title: Film | Series) {
    return categoryIdsOf(title).find((id) => !this.#ids.has(id)) ?? null;
  }

  #hidesAll(ids: readonly string[]) {
    return ids.length > 0 && ids.every((id) => this.#ids.has(id));
  }
}
