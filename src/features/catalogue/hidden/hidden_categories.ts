import type * as Api from '#api/index.ts';
import { isObject, objectsOf, rowOf, textOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import type { HiddenCategory } from '#text/hidden_ids.ts';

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
  /** What a device has sent with names last, and the numbers that came with them. */
  readonly named: {
    readonly hidden: readonly HiddenCategory[];
    readonly numbers: ReadonlySet<string>;
  } | null;
}
export interface SentHiddenCategories extends Readonly<Record<HiddenCategoryKind, SentHidden>> {
  /** Whether the backend keeps names. */
  readonly takesNames: boolean;
}

export const hiddenCategoryFrom = (row: Api.Unread<Api.HiddenCategory>): HiddenCategory => ({
  name: textOf(row.name),
  ids: idsFrom(row.ids),
});
const idsFrom = (ids: unknown) => (Array.isArray(ids) ? ids.flatMap((id) => textOf(id) ?? []) : []);

export function hiddenCategoriesFromJson(row: Api.Unread<Api.HiddenCategories>): SentHiddenCategories {
  const names = rowOf(row.names);
  const read = (kind: HiddenCategoryKind): SentHidden => {
    const sent = names[kind];
    return {
      numbers: new Set(idsFrom(row[kind])),
      named: isObject(sent)
        ? {
            hidden: objectsOf(sent.categories).map(hiddenCategoryFrom),
            numbers: new Set(idsFrom(sent.categoryIds)),
          }
        : null,
    };
  };
  return {
    live: read('live'),
    movies: read('movies'),
    series: read('series'),
    takesNames: isObject(row.names),
  };
}

export const NOTHING_HIDDEN = hiddenCategoriesFromJson({});
