/*
 * Holds the loading state of one page in a `Resource` and translates it into data, a problem to
 * show, and ways to retry or replace. The effect loads on mount and resets on unmount. Failures
 * pass through `problemOf`, which separates a missing token and an empty answer from other errors.
 */
import { useEffect, useState } from 'react';
import { Resource } from '#core/resource.ts';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { Failure } from '#platform/contract.ts';
import { usePeople } from '../people_services.ts';

export type LoadProblem =
  { readonly reason: 'noToken' | 'noResponse' } | { readonly reason: 'error'; readonly error: string };

interface PartialData {
  readonly isPartial?: boolean;
}

class NothingLoaded extends Failure {
  constructor(readonly reason: 'noToken' | 'noResponse') {
    super('unavailable');
  }
}

/**
 * Loads the data of one page when it opens, and again while it is partial. `fetch` resolves to null when nothing could be
 * loaded.
 */
export function usePageData<Data>(fetch: () => Promise<(Data & PartialData) | null>) {
  const { session } = usePeople();
  // The resource is created once per mounted component and keeps the `fetch` of the first render.
  // A later `fetch` with other arguments is not picked up without a new mount.
  const [resource] = useState(
    () =>
      new Resource<Data & PartialData>({
        scope: () => 'page',
        async fetch() {
          // The token is read at each attempt, so a retry can succeed once a token is there.
          if (!session.currentAccessToken()) throw new NothingLoaded('noToken');
          const data = await fetch();
          if (!data) throw new NothingLoaded('noResponse');
          return data;
        },
        isWhole: ({ isPartial }) => !isPartial,
        askAgain: {},
      }),
  );
  useAskAgain(resource);
  useEffect(() => {
    void resource.load();
    return () => resource.reset();
  }, [resource]);

  const state = useNotifier(resource, (r) => r.state);
  return {
    /** Both are null while it loads. */
    data: state.kind === 'ready' ? state.value : null,
    problem: state.kind === 'failed' ? problemOf(state.failure) : null,
    retry() {
      resource.reset();
      void resource.load();
    },
    // Puts in a complete new value without fetching; the current value is not merged, so callers
    // must spread it themselves.
    replace: (data: Data & PartialData) => resource.update(() => data),
  };
}

/**
 * A `NothingLoaded` already carries its `reason`, so it serves as the problem itself.
 */
const problemOf = (failure: Failure): LoadProblem =>
  failure instanceof NothingLoaded ? failure : { reason: 'error', error: failure.message };
