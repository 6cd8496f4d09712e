import type * as Api from '#api/index.ts';
import { textOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';

/** These names are used in storage and in backend requests. */
export const HIDDEN_CATEGORY_KINDS = ['live', 'movies', 'series'] as const;
export type HiddenCategoryKind = (typeof HIDDEN_CATEGORY_KINDS)[number];
export const HIDDEN_KINDS = {
  movie: 'movies',
  series: 'series',
  channel: 'live',
} satisfies Record<CatalogueKind, HiddenCategoryKind>;
/** Holds single category ids, never merged ones. */
export type HiddenCategories = Readonly<Record<HiddenCategoryKind, ReadonlySet<string>>>;

export const NOTHING_HIDDEN: HiddenCategories = { live: new Set(), movies: new Set(), series: new Set() };

export function hiddenCategoriesFromJson(row: Api.Unread<Api.HiddenCategories>): HiddenCategories {
  const read = (ids: unknown) => new Set(Array.isArray(ids) ? ids.flatMap((id) => textOf(id) ?? []) : []);
  return { live: read(row.live), movies: read(row.movies), series: read(row.series) };
}
