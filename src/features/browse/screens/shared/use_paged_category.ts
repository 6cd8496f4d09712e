import { useMemo, useState } from 'react';
import type { CatalogueTitle } from '#features/catalogue';
import { SeenItems } from '#kit/lists/seen_items.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { FilmsOrSeries } from '../../browse_services.ts';
import { beforePagesEnd, portalOrderOf } from '../../data/portal_orders.ts';
import { usePortalPaging } from './use_portal_paging.ts';

interface CategoryOptions {
  /** All that are known of the category. */
  titles: readonly CatalogueTitle[];
  /** The order that the viewer sees. */
  sort: string | undefined;
  isSearching: boolean;
  /** How many cells before the end the next page is asked for. */
  margin: number;
}

/**
 * What a grid shows of a category: all that is known of it. A portal's pages add to that, and where they bring another
 * order than the newest first, the grid ends where they do.
 */
export function usePagedCategory(
  store: FilmsOrSeries,
  ids: string,
  { titles, sort, isSearching, margin }: CategoryOptions,
) {
  const order = portalOrderOf(sort);
  const hasPages = useNotifier(store, (s) => s.hasPages) && ids !== '';
  const pageCount = useNotifier(store, (s) => s.pageCount(ids, order));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page brings others
  const brought = useMemo(
    () => (hasPages ? titles.filter((title) => store.isOnPages(title as never, ids, order)) : titles),
    [store, titles, hasPages, ids, order, pageCount],
  );
  const count = (isSearching ? titles : brought).length;
  const paging = usePortalPaging(store, ids, { count, margin, order });
  const isCut = hasPages && !isSearching && paging.hasMore;
  const shown = useMemo(
    () => (isCut ? beforePagesEnd(titles, brought, order) : titles),
    [isCut, titles, brought, order],
  );
  const [seen] = useState(() => new SeenItems());
  /** Whether a title that the viewer has seen stays, although it lies behind the end by now. */
  const keeps = ({ id }: CatalogueTitle) => {
    const held = store.byId(id);
    return hasPages && held !== null && store.isVisible(held as never);
  };
  return { shown, paging, seen: hasPages ? seen : undefined, keeps };
}
