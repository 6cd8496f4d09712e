import { useMemo } from 'react';
import { useKeptOrder } from '#kit/lists/use_kept_order.ts';
import { keyOfHit, type SmartSearchItem, tvBestMatch } from '../../services/search_hits.ts';
import type { SearchState } from '../../stores/search_session.ts';

/**
 * The results and the best of them. While the viewer moves among these, each stays in its place, and what arrives late
 * follows behind. While they type, a better one may come first.
 */
export function useSteadyResults({ results, text }: SearchState, isAmongResults: boolean) {
  const choice = isAmongResults ? text : results;
  const movies = useKeptOrder(results.movies, keyOfHit, choice);
  const series = useKeptOrder(results.series, keyOfHit, choice);
  const channels = useKeptOrder(results.channels, keyOfHit, choice);
  const bestFirst = useMemo((): readonly SmartSearchItem[] => {
    const best = tvBestMatch(results, text);
    return best ? [best, ...results.movies, ...results.series, ...results.channels] : [];
  }, [results, text]);
  const [best] = useKeptOrder(bestFirst, keyOfHit, choice);
  return { best, results: { movies, series, channels } };
}
