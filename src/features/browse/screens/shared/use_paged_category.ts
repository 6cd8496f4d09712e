import { useMemo } from 'react';
import type { CatalogueTitle } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';
import type { FilmsOrSeries } from '../../browse_services.ts';
import { usePortalPaging } from './use_portal_paging.ts';

/** What a portal itself can sort by. The pages of all other orders come newest first, each sorted by itself. */
const PORTAL_ORDERS: Readonly<Record<string, PortalOrder>> = {
  az: 'name',
  rated: 'rating',
  rating: 'rating',
};
export const portalOrderOf = (sort: string) => PORTAL_ORDERS[sort] ?? 'added';

interface CategoryOptions {
  /** All that are known of the category. */
  titles: readonly CatalogueTitle[];
  order: PortalOrder;
  isSearching: boolean;
  /** How many cells before the end the next page is asked for. */
  margin: number;
}

/**
 * What a grid shows of a category. Of a portal's, these are only the titles that the pages of its order have brought,
 * because others would stand before their turn. A search finds all that are known, and so does a viewer whose portal
 * does not answer.
 */
export function usePagedCategory(
  store: FilmsOrSeries,
  ids: string,
  { titles, order, isSearching, margin }: CategoryOptions,
) {
  const hasPages = useNotifier(store, (s) => s.hasPages) && ids !== '';
  const pageCount = useNotifier(store, (s) => s.pageCount(ids, order));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page brings others
  const onPages = useMemo(
    () => (hasPages ? titles.filter((title) => store.isOnPages(title as never, ids, order)) : titles),
    [store, titles, hasPages, ids, order, pageCount],
  );
  const count = (isSearching ? titles : onPages).length;
  const paging = usePortalPaging(store, ids, { count, margin, order });
  const isUnanswered = paging.hasFailed && pageCount === 0;
  return { shown: isSearching || isUnanswered ? titles : onPages, hasPages, paging };
}
