import { type Row, textOf } from '#core/read_values.ts';
import type { Category } from '#provider/catalogue/records.ts';

/** These names are used in storage and in backend requests. */
export const HIDDEN_CATEGORY_KINDS = ['live', 'movies', 'series'] as const;
export type HiddenCategoryKind = (typeof HIDDEN_CATEGORY_KINDS)[number];
/** Holds single category ids, never merged ones. */
export type HiddenCategories = Readonly<Record<HiddenCategoryKind, ReadonlySet<string>>>;

export const NOTHING_HIDDEN: HiddenCategories = { live: new Set(), movies: new Set(), series: new Set() };

export function hiddenCategoriesFromJson(row: Row): HiddenCategories {
  const read = (ids: unknown) => new Set(Array.isArray(ids) ? ids.flatMap((id) => textOf(id) ?? []) : []);
  return { live: read(row.live), movies: read(row.movies), series: read(row.series) };
}

/** A merged category is hidden whole, with the ids that it has gained since. */
export const withMergedIds = (hidden: ReadonlySet<string>, categories: readonly Category[]) =>
  new Set([
    ...hidden,
    ...categories
      .map(({ id }) => splitCategoryIds(id))
      .filter((ids) => ids.some((id) => hidden.has(id)))
      .flat(),
  ]);

/** A channel is in the categories of all its streams, so it is hidden only when all of them are. */
export const areAllHidden = (categoryIds: readonly string[], hidden: ReadonlySet<string>) =>
  categoryIds.length > 0 && categoryIds.every((id) => hidden.has(id));

/** Merged categories carry all of their ids: "3, 9". */
export const splitCategoryIds = (text: string | null) =>
  (text ?? '')
    .split(',')
    .map((id) => id.trim())
    .filter(Boolean);
