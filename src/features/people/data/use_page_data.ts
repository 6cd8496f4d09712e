import { useEffect, useState } from 'react';
import { Resource } from '#core/resource.ts';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePeople } from '../people_services.ts';

export type LoadProblem =
  { readonly reason: 'noToken' | 'noResponse' } | { readonly reason: 'error'; readonly error: string };

/** Loads the data of one page when it opens. `fetch` resolves to null when nothing could be loaded. */
export function usePageData<Data>(fetch: () => Promise<Data | null>) {
  const { session } = usePeople();
  const [resource] = useState(
    () =>
      new Resource<{ data?: Data; problem?: LoadProblem }>({
        scope: () => 'page',
        async fetch() {
          if (!session.currentAccessToken()) return { problem: { reason: 'noToken' } };
          const data = await fetch();
          return data ? { data } : { problem: { reason: 'noResponse' } };
        },
        isWhole: ({ data }) => data !== undefined,
        askAgain: {},
      }),
  );
  useAskAgain(resource);
  useEffect(() => {
    void resource.load();
    return () => resource.reset();
  }, [resource]);

  const state = useNotifier(resource, (r) => r.state);
  const value = state.kind === 'ready' ? state.value : {};
  const problem: LoadProblem | undefined =
    state.kind === 'failed' ? { reason: 'error', error: state.failure.message } : value.problem;
  return {
    /** Both are null while it loads. */
    data: value.data ?? null,
    problem: problem ?? null,
    retry() {
      resource.reset();
      void resource.load();
    },
    replace: (data: Data) => resource.update(() => ({ data })),
  };
}
