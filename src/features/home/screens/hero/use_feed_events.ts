import { useMemo } from 'react';
import { parseAgendaHighlight, parseTonight } from '#features/agenda';
import type { HomeFeed } from '#features/metadata';
import { useCurrentScores } from './use_current_scores.ts';

/** The live hero and tonight's entries of a feed, with one request for the scores of both. */
export function useFeedEvents({ liveHero, tonight: given }: Pick<HomeFeed, 'liveHero' | 'tonight'>) {
  const highlight = useMemo(() => parseAgendaHighlight(liveHero), [liveHero]);
  const tonight = useMemo(() => parseTonight(given), [given]);
  const matches = useMemo(
    () => [
      ...(highlight ? [highlight.event] : []),
      ...tonight.flatMap((item) => (item.kind === 'episode' ? [] : item.event)),
    ],
    [highlight, tonight],
  );
  return { highlight, tonight, withScore: useCurrentScores(matches) };
}
