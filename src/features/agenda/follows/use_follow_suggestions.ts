import { useEffect, useState } from 'react';
import { waitAtMost } from '#core/wait_at_most.ts';
import { useAgenda } from '../agenda_services.ts';
import type { FollowSuggestion } from '../data/records.ts';

const LONGEST_WAIT_MS = 4000;

/**
 * What the backend suggests to follow, because it knows the matches. Null while that loads: what comes after
 * the suggestions must not move under a finger. They are left out if they take too long.
 */
export function useFollowSuggestions(): readonly FollowSuggestion[] | null {
  const { discovery } = useAgenda();
  const [suggestions, setSuggestions] = useState<readonly FollowSuggestion[] | null>(null);
  useEffect(() => {
    const request = new AbortController();
    const loading = discovery.fetchFollowSuggestions(request.signal).then(({ value }) => value ?? []);
    void waitAtMost(LONGEST_WAIT_MS, loading, []).then(
      (found) => request.signal.aborted || setSuggestions(found),
    );
    return () => request.abort();
  }, [discovery]);
  return suggestions;
}
