import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { SmartSearchItem } from '../../services/search_hits.ts';
import type { SearchState } from '../../stores/search_session.ts';
import { useSteadyResults } from './use_steady_results.ts';

const hits = (titles: string) =>
  titles.split(' ').map((title) => ({ kind: 'movie', id: title.charCodeAt(0), title, names: [title] }));
const stateOf = (titles: string) =>
  ({ text: 'dune', results: { movies: hits(titles), series: [], channels: [] } }) as unknown as SearchState;

it('puts late titles behind the others while the viewer moves among them, and first while they type', () => {
  const { result, rerender } = renderHook(
    ({ titles, isAmong }: { titles: string; isAmong: boolean }) => useSteadyResults(stateOf(titles), isAmong),
    { initialProps: { titles: 'Arrakis Birds', isAmong: false } },
  );
  const shown = () => {
    const { best, results } = result.current;
    return [best, ...results.movies].map((hit: SmartSearchItem | undefined) => hit?.title).join(' ');
  };
  rerender({ titles: 'Cold Arrakis Birds', isAmong: false });
  expect(shown()).toBe('Cold Cold Arrakis Birds');
  rerender({ titles: 'Cold Arrakis Birds', isAmong: true });
  rerender({ titles: 'Dune Cold Elsewhere Birds Arrakis', isAmong: true });
  expect(shown()).toBe('Cold Cold Arrakis Birds Dune Elsewhere');
  rerender({ titles: 'Dune Cold Elsewhere Birds Arrakis', isAmong: false });
  expect(shown()).toBe('Dune Dune Cold Elsewhere Birds Arrakis');
});
