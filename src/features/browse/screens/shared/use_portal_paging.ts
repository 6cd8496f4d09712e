import { useEffect, useEffectEvent, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';
import type { FilmsOrSeries } from '../../browse_services.ts';

export type PortalPaging = ReturnType<typeof usePortalPaging>;

interface PagingOptions {
  /** How many titles are shown. */
  count: number;
  /** How many cells before the end the next page is asked for. */
  margin: number;
  /** The order in which the portal sends them. */
  order: PortalOrder;
}

/**
 * Loads the pages of a portal's category while the last visible cell is near the end. After a failure it waits for the
 * viewer to retry or to scroll, and the provider's growing delay limits the latter. Does nothing for other playlists,
 * or when `ids` is empty.
 */
export function usePortalPaging(store: FilmsOrSeries, ids: string, { count, margin, order }: PagingOptions) {
  const isLoading = useNotifier(store, (p) => p.isCategoryLoading(ids, order));
  const hasMore = useNotifier(store, (p) => p.hasMorePages(ids));
  const [lastVisible, setLastVisible] = useState(0);
  const [failedAt, setFailedAt] = useState<number | null>(null);

  const loadNextPortalPage = async (isRetry: boolean) => {
    setFailedAt(null);
    const received = await store
      .loadCategoryPage(ids, { loadMore: true, isRetry, order })
      .catch(ignoreExpectedFailure);
    if (typeof received !== 'number') setFailedAt(lastVisible);
  };
  useEffect(
    () => void store.loadCategoryPage(ids, { order }).catch(ignoreExpectedFailure),
    [store, ids, order],
  );
  const isWanted = hasMore && !isLoading && lastVisible >= count - margin && failedAt !== lastVisible;
  const loadIfIdle = useEffectEvent(() => store.isCategoryLoading(ids, order) || loadNextPortalPage(false));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page can arrive without `isWanted` having been false
  useEffect(() => void (isWanted && loadIfIdle()), [isWanted, count]);

  return {
    isLoading,
    hasMore,
    hasFailed: failedAt !== null && hasMore && !isLoading,
    retry: () => void loadNextPortalPage(true),
    onVisibleChange: (_first: number, last: number) => {
      if (hasMore) setLastVisible(last);
    },
  };
}
