import type { Row } from '#core/read_values.ts';
import { mergeCategoriesByName } from '#text/category_merging.ts';
import { categoryFromJson } from './backend_lists.ts';
import type { Category } from './records.ts';

/**
 * Providers file one category once for each quality: "FILMS HD", "FILMS 4K". Categories without a name are
 * left out, because the viewer could not choose them.
 */
export const mergedCategories = (rows: readonly Row[]): Category[] =>
  mergeCategoriesByName(rows)
    .map(categoryFromJson)
    .filter(({ name }) => name.trim() !== '');
