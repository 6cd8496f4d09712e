import { useEffect, useMemo } from 'react';
import { Resource } from '#core/resource.ts';
import type { TitleKind } from '#core/titles.ts';
import type { MediaItem } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useTitles } from '../titles_services.ts';

const NOTHING: readonly MediaItem[] = [];

/**
 * The titles that resemble the one that the backend knows under this id, or null while they are loading. Without an id
 * there are none once the title's details have come, because these may name one.
 */
export function useSimilarItems(kind: TitleKind, itemId: string | null, hasDetails: boolean) {
  const { explorerService } = useTitles();
  const similar = useMemo(
    () =>
      new Resource<readonly MediaItem[]>({
        scope: () => itemId,
        fetch: (id) => explorerService.getSimilarItems(id, kind),
        askAgain: {},
      }),
    [explorerService, itemId, kind],
  );
  useAskAgain(similar);
  useEffect(() => {
    void similar.load();
    return () => similar.reset();
  }, [similar]);
  const state = useNotifier(similar, (s) => s.state);
  if (state.kind === 'ready') return state.value;
  return state.kind === 'failed' || (!itemId && hasDetails) ? NOTHING : null;
}
