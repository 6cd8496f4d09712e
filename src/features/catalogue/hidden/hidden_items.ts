import type {
  Category,
  Film,
  FilmVersion,
  LiveChannel,
  Series,
  SeriesVersion,
} from '#provider/catalogue/records.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import { categoryIdsOf } from '../stores/item_categories.ts';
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

  hides(item: Film | Series | LiveChannel) {
    return 'epgChannelId' in item ? this.#hidesChannel(item) : this.#hidesTitle(item);
  }

  /** A channel is hidden once all of its categories are. */
  #hidesChannel(channel: LiveChannel) {
    const ids = categoryIdsOf(channel);
    return ids.length > 0 && ids.every((id) => this.#ids.has(id));
  }

  /**
   * A provider lists a title once for each version and category. The title is hidden when all of these rows
   * are, and one for adults as soon as one of them is, also when the provider files it under "New" as well.
   */
  #hidesTitle(title: Film | Series) {
    const rows = title.categoryIds;
    if (rows.length === 0) return this.#hidesRow(title.categoryId);
    const hidden = rows.filter((row) => this.#hidesRow(row));
    if (hidden.length === 0) return false;
    const isAdult = 'isAdult' in title && title.isAdult;
    return hidden.length === rows.length || isAdult || hidden.some((row) => holdsAny(this.#adultIds, row));
  }

  /** The title without its hidden versions, but for that with the id `ownId`. */
  offered<Title extends Film | Series>(title: Title, ownId?: number): Title {
    const { categoryId, categoryIds, rawNames } = title;
    const versions: readonly (FilmVersion | SeriesVersion)[] = title.versions;
    const places = [...versions.keys()].filter((at) => {
      const version = versions[at]!;
      const id = 'streamId' in version ? version.streamId : version.seriesId;
      return id === ownId || !this.#hidesRow(version.categoryId ?? categoryId);
    });
    // A version can be listed in a visible category as well. Which one that is, the list does not tell.
    if (places.length === 0 || places.length === versions.length) return title;
    return {
      ...title,
      categoryIds: categoryIds.filter((id) => !this.#hidesRow(id)),
      versions: places.map((at) => versions[at]),
      rawNames: rawNames.length > 0 ? places.map((at) => rawNames[at]) : rawNames,
    };
  }

  /** The category under which the title is listed: its first one, unless that is hidden. */
  categoryOf({ categoryId, categoryIds }: Film | Series) {
    return this.#hidesRow(categoryId) ? (categoryIds.find((id) => !this.#hidesRow(id)) ?? null) : categoryId;
  }

  /** Some servers file one row under several categories: "3,9". Each of them hides it. */
  #hidesRow(categoryId: string | null) {
    return categoryId !== null && holdsAny(this.#ids, categoryId);
  }
}

const holdsAny = (ids: ReadonlySet<string>, categoryId: string) =>
  ids.has(categoryId) || (categoryId.includes(',') && splitCategoryIds(categoryId).some((id) => ids.has(id)));
