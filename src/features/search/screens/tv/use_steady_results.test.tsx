import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ServicesProvider } from '#kit/services_context.ts';
import type { SmartSearchItem } from '../../services/search_hits.ts';
import type { SearchState } from '../../stores/search_session.ts';
import { useSteadyResults } from './use_steady_results.ts';

const hits = (titles: string) =>
  titles.split(' ').map((title) => {
    const id = title.charCodeAt(0);
    return { kind: 'movie', id, title, names: [title], item: { id } };
  });
const stateOf = (titles: string) =>
  ({ text: 'dune', results: { movies: hits(titles), series: [], channels: [] } }) as unknown as SearchState;
/** "Birds" is also listed as "birds", in another language. */
const films = { copiesOf: ({ id }: { id: number }) => [{ id }, { id: id + 32 }] };

it('puts late titles behind the others while the viewer moves among them, and first while they type', () => {
  const { result, rerender } = renderHook(
    ({ titles, isAmong }: { titles: string; isAmong: boolean }) => useSteadyResults(stateOf(titles), isAmong),
    {
      initialProps: { titles: 'Arrakis Birds', isAmong: false },
      wrapper: ({ children }) => <ServicesProvider value={{ films }}>{children}</ServicesProvider>,
    },
  );
  const shown = () => {
    const { best, results } = result.current;
    return [best, ...results.movies].map((hit: SmartSearchItem | undefined) => hit?.title).join(' ');
  };
  rerender({ titles: 'Cold Arrakis Birds', isAmong: false });
  expect(shown()).toBe('Cold Cold Arrakis Birds');
  rerender({ titles: 'Cold Arrakis Birds', isAmong: true });
  // The search returns only the best ones, and no longer "Arrakis".
  rerender({ titles: 'Dune Elsewhere birds Cold', isAmong: true });
  expect(shown()).toBe('Cold Cold Arrakis Birds Dune Elsewhere');
  rerender({ titles: 'Dune Elsewhere birds Cold', isAmong: false });
  expect(shown()).toBe('Dune Dune Elsewhere birds Cold');
});
