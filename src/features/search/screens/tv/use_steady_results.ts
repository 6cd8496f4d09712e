import { useMemo } from 'react';
import { type Titles, titlesOf } from '#features/catalogue';
import { useKeptOrder } from '#kit/lists/use_kept_order.ts';
import { useSearch } from '../../search_services.ts';
import { keyOfHit, type SmartSearchItem, tvBestMatch } from '../../services/search_hits.ts';
import type { SearchState } from '../../stores/search_session.ts';

/**
 * The results and the best of them. While the viewer moves among these, each stays in its place, and what arrives late
 * follows behind. While they type, a better one may come first.
 */
export function useSteadyResults({ results, text }: SearchState, isAmongResults: boolean) {
  const catalogue = useSearch();
  const options = {
    keyOf: keyOfHit,
    choice: isAmongResults ? text : results,
    copyKeysOf(hit: SmartSearchItem) {
      if (hit.kind === 'channel') return [];
      const titles: Titles = titlesOf(catalogue, hit.kind);
      return titles.copiesOf(hit.item).map(({ id }) => keyOfHit({ kind: hit.kind, id }));
    },
    keeps: () => true,
  };
  const movies = useKeptOrder(results.movies, options);
  const series = useKeptOrder(results.series, options);
  const channels = useKeptOrder(results.channels, options);
  const bestFirst = useMemo((): readonly SmartSearchItem[] => {
    const best = tvBestMatch(results, text);
    return best ? [best, ...results.movies, ...results.series, ...results.channels] : [];
  }, [results, text]);
  const [best] = useKeptOrder(bestFirst, options);
  return { best, results: { movies, series, channels } };
}
