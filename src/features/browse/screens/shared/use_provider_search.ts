import { useEffect, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { isSearchable } from '#text/search_text.ts';
import type { FilmsOrSeries } from '../../browse_services.ts';

/** Typing pauses so long before a portal is asked. */
const DELAY_MS = 300;

/**
 * Lets a portal search these categories, of which the device knows only a part. While `isSearching`, more titles may come
 * for the text.
 */
export function useProviderSearch(store: FilmsOrSeries, ids: string, text: string) {
  const name = text.trim();
  const isWanted = useNotifier(store, (s) => s.hasMorePages(ids)) && isSearchable(name);
  const isSearching = useNotifier(store, (s) => s.isSearching);
  const hasFailed = useNotifier(store, (s) => s.hasSearchFailed);
  const [asked, setAsked] = useState('');
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => {
      setAsked(name);
      void store.searchProvider(name, ids).catch(ignoreExpectedFailure);
    }, DELAY_MS);
    return () => clearTimeout(timer);
  }, [store, ids, name, isWanted]);
  const isAwaited = isSearching || asked !== name;
  return {
    isSearching: isWanted && isAwaited,
    hasFailed: isWanted && !isAwaited && hasFailed,
    retry: () => void store.searchProvider(name, ids).catch(ignoreExpectedFailure),
  };
}
