import type { CatalogueTitle } from '#features/catalogue';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';

/** What a portal itself can sort by. The pages of all other orders come newest first, each sorted by itself. */
const PORTAL_ORDERS: Readonly<Record<string, PortalOrder>> = {
  az: 'name',
  rated: 'rating',
  rating: 'rating',
};
export const portalOrderOf = (sort: string | undefined) => PORTAL_ORDERS[sort ?? ''] ?? 'added';

const { compare } = new Intl.Collator('en', { sensitivity: 'base' });
const nameOf = ({ rawName, name }: CatalogueTitle) => rawName ?? name;
const ratingOf = ({ rating }: CatalogueTitle) => rating ?? 0;

/**
 * The titles that stand before the end of a portal's pages. Held ones lie scattered in orders such as "A–Z", and further
 * down they would seem to be all that there is. `brought` are those that the pages of this order have brought.
 */
export function beforePagesEnd(
  titles: readonly CatalogueTitle[],
  brought: readonly CatalogueTitle[],
  order: PortalOrder,
) {
  if (order === 'added' || brought.length === 0) return titles;
  const isAfter = (one: CatalogueTitle, other: CatalogueTitle) =>
    order === 'name' ? compare(nameOf(one), nameOf(other)) > 0 : ratingOf(one) < ratingOf(other);
  const last = brought.reduce((end, title) => (isAfter(title, end) ? title : end));
  return titles.filter((title) => !isAfter(title, last));
}
