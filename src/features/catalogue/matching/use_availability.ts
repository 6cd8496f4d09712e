import { useEffect, useState } from 'react';
import { AskAgain } from '#core/ask_again.ts';
import { contentKey, titleKindOf } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useCatalogueMatcher } from '../catalogue_services.ts';
import { type Availability, type AvailabilityQuery, NAMES_PAUSE_MS } from './catalogue_matcher.ts';

/**
 * Whether the active playlist has a title. With `triesAllNames` it counts as missing only after its names in other
 * languages have been looked for, too. That costs requests, so it is for the few titles that a screen shows large, which
 * wait for each other. The title's own page does not wait.
 */
export function useAvailability(
  title: AvailabilityQuery,
  { triesAllNames = false, isPage = false } = {},
): Availability {
  const matcher = useCatalogueMatcher();
  const kind = titleKindOf(title.kind);
  const { tmdbId } = title;
  const availability = matcher.availability(title);
  const wanted = triesAllNames && availability === 'missing' && tmdbId ? tmdbId : null;
  const [search, setSearch] = useState({ key: '', hasAnswer: false });
  const [attempt, setAttempt] = useState(0);
  const [again] = useState(
    () =>
      new AskAgain({
        ask: () => setAttempt((count) => count + 1),
        firstMs: NAMES_PAUSE_MS,
        longestMs: Number.POSITIVE_INFINITY,
      }),
  );
  useAskAgain(again);
  const revision = matcher.titleKeyRevision;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list is searched again, and TMDB asked again
  useEffect(() => {
    if (!wanted) return again.reset();
    let isCurrent = true;
    void matcher.learnNamesLater(kind, wanted, { isFirst: isPage }).then((hasAnswer) => {
      if (!isCurrent) return;
      if (hasAnswer) again.reset();
      else again.failed();
      setSearch({ key: contentKey(kind, wanted), hasAnswer });
    });
    return () => {
      isCurrent = false;
    };
  }, [matcher, kind, wanted, revision, attempt]);
  if (!wanted) return availability;
  if (search.key !== contentKey(kind, wanted)) return 'loading';
  return search.hasAnswer ? availability : 'unknown';
}
