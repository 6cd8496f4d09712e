import type { TitleKind } from '#core/titles.ts';
import type { NamedCategory } from '#text/hidden_ids.ts';
import { followCategories } from '#text/present_categories.ts';
import { categoryIdsOf } from './item_categories.ts';
import type { CatalogueItems } from './records.ts';

/**
 * Files titles that are held from an earlier list under the numbers that their categories have now. A category that is
 * gone keeps its number, unless another one has it: what lies nowhere else is left out then.
 */
export function filedAnew<Title extends CatalogueItems[TitleKind]>(
  titles: readonly Title[],
  former: readonly NamedCategory[],
  categories: readonly NamedCategory[],
): readonly Title[] {
  const numbersOf = followCategories(former, categories);
  const places = new Map<string, string | null>();
  const placeOf = (id: string) => {
    if (!places.has(id)) {
      const numbers = numbersOf(id);
      places.set(id, numbers.includes(id) ? id : (numbers[0] ?? null));
    }
    return places.get(id)!;
  };
  const placesOf = (ids: readonly string[]) => [...new Set(ids.flatMap((id) => placeOf(id) ?? []))];

  return titles.flatMap((title) => {
    const known = [...categoryIdsOf(title), ...title.versions.flatMap(({ categoryIds = [] }) => categoryIds)];
    if (known.every((id) => placeOf(id) === id)) return title;
    const versions = title.versions.flatMap((version) => {
      const categoryIds = placesOf(version.categoryIds ?? categoryIdsOf(title));
      return categoryIds.length > 0 ? { ...version, categoryIds } : [];
    });
    const categoryIds = placesOf(categoryIdsOf(title));
    if (versions.length === 0 || categoryIds.length === 0) return [];
    const left = new Set(versions.map(({ id }) => id));
    const rawNames = title.rawNames.filter((_, at) => left.has(title.versions[at]!.id));
    return { ...title, id: versions[0]!.id, categoryId: categoryIds[0]!, categoryIds, versions, rawNames };
  });
}
