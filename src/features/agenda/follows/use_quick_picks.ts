import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAgenda, useCrests } from '../agenda_services.ts';
import { BUILT_IN_PICKS } from '../data/built_in_picks.ts';
import { firstOfEach } from '../data/event_presentation.ts';
import type { FollowEntity, FollowSuggestion } from '../data/records.ts';
import { type FollowTileData, tileOfPick, tileOfSuggestion } from './follow_tiles.ts';

const MOST_SUGGESTIONS = 6;
const POPULAR = ['Paris SG', 'Champions League', 'NBA', 'Formula 1', 'Real Madrid', 'Benfica'].flatMap(
  (name) => BUILT_IN_PICKS.filter((pick) => pick.name === name),
);

/** What can be followed with one tap: what the backend suggests, whose matches it knows, and then what is popular. */
export function useQuickPicks(follows: readonly FollowEntity[]): readonly FollowTileData[] {
  const { t } = useTranslation();
  const { discovery } = useAgenda();
  const crests = useCrests();
  // Null while they load: what comes after them must not move under a finger.
  const [suggestions, setSuggestions] = useState<readonly FollowSuggestion[] | null>(null);
  useEffect(() => {
    const request = new AbortController();
    void discovery
      .fetchFollowSuggestions(request.signal)
      .then(({ value }) => request.signal.aborted || setSuggestions(value?.slice(0, MOST_SUGGESTIONS) ?? []));
    return () => request.abort();
  }, [discovery]);
  if (!suggestions) return [];
  const context = { t, crests, follows };
  return firstOfEach(
    [
      ...suggestions.map((suggestion) => tileOfSuggestion(context, suggestion)),
      ...POPULAR.map((pick) => tileOfPick(context, pick)),
    ],
    ({ request, externalId }) => `${request?.entityType} ${externalId}`,
  );
}
