/*
 * Joins the backend's first six suggestions and a fixed set of popular picks into one list of
 * tiles, which `firstOfEach` then reduces by content.
 */
import { useTranslation } from 'react-i18next';
import { useCrests } from '../agenda_services.ts';
import { BUILT_IN_PICKS } from '../data/built_in_picks.ts';
import { firstOfEach } from '../data/event_presentation.ts';
import type { FollowEntity } from '../data/records.ts';
import { contentOf, type FollowTileData, tileOfPick, tileOfSuggestion } from './follow_tiles.ts';
import { useFollowSuggestions } from './use_follow_suggestions.ts';

const MOST_SUGGESTIONS = 6;
/**
 * Keeps the order of these names, not that of the built-in picks. A name without a pick adds
 * nothing.
 */
const POPULAR = ['Paris SG', 'Champions League', 'NBA', 'Formula 1', 'Real Madrid', 'Benfica'].flatMap(
  (name) => BUILT_IN_PICKS.filter((pick) => pick.name === name),
);

/**
 * What can be followed with one tap: what the backend suggests, whose matches it
 * knows, and then what is popular.
 */
export function useQuickPicks(follows: readonly FollowEntity[]): readonly FollowTileData[] {
  const { t } = useTranslation();
  const crests = useCrests();
  const suggestions = useFollowSuggestions();
  // Null means that the suggestions still load. The popular picks wait too, or they would move
  // when the suggestions came in before them.
  if (!suggestions) return [];
  const context = { t, crests, follows };
  return firstOfEach(
    [
      ...suggestions.slice(0, MOST_SUGGESTIONS).map((suggestion) => tileOfSuggestion(context, suggestion)),
      ...POPULAR.map((pick) => tileOfPick(context, pick)),
    ],
    contentOf,
  );
}
