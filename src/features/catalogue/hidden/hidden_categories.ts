import type * as Api from '#api/index.ts';
import { isObject, objectsOf, rowOf, textOf, textsOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { type HiddenRecord, joined, withNumbers } from '#text/hidden_ids.ts';

/** These names are used in storage and in backend requests. */
export const HIDDEN_CATEGORY_KINDS = ['live', 'movies', 'series'] as const;
export type HiddenCategoryKind = (typeof HIDDEN_CATEGORY_KINDS)[number];
export const HIDDEN_KINDS = {
  movie: 'movies',
  series: 'series',
  channel: 'live',
} satisfies Record<CatalogueKind, HiddenCategoryKind>;

/** What the backend holds of one kind. */
export interface SentHidden {
  readonly numbers: ReadonlySet<string>;
  /** The same with names, if the backend keeps them. */
  readonly hidden: HiddenRecord;
}
export interface SentHiddenCategories extends Readonly<Record<HiddenCategoryKind, SentHidden>> {
  /** Whether the backend keeps names. */
  readonly takesNames: boolean;
}

/** Reads what `withOwnEntries` has made, from the backend or the device. */
export const hiddenRecordFrom = (rows: unknown): HiddenRecord =>
  joined(
    objectsOf(rows).map(({ name, renamed, ids }: Api.Unread<Api.HiddenCategory>) => ({
      name: textOf(name),
      ...(textOf(renamed) && { renamed: textOf(renamed) }),
      ids: textsOf(ids),
    })),
  );

export function hiddenCategoriesFromJson(row: Api.Unread<Api.HiddenCategories>): SentHiddenCategories {
  const read = (kind: HiddenCategoryKind): SentHidden => {
    const { categories, categoryIds } = rowOf(rowOf(row.names)[kind]);
    const numbers = new Set(textsOf(row[kind]));
    // A device that knows no names may have changed them since.
    return { numbers, hidden: withNumbers(hiddenRecordFrom(categories), textsOf(categoryIds), numbers) };
  };
  return {
    live: read('live'),
    movies: read('movies'),
    series: read('series'),
    takesNames: isObject(row.names),
  };
}

export const NOTHING_HIDDEN = hiddenCategoriesFromJson({});
