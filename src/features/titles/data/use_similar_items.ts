import { useEffect, useState } from 'react';
import { AskAgain } from '#core/ask_again.ts';
import type { TitleKind } from '#core/titles.ts';
import { type MediaItem, tmdbLookupId } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useTitles } from '../titles_services.ts';

const NOTHING: readonly MediaItem[] = [];

/**
 * The titles that resemble one of the playlist, or null while they are loading. None are known without a TMDB id, for
 * which it waits until the title's details are there.
 */
export function useSimilarItems(kind: TitleKind, tmdbId: number | null, hasDetails: boolean) {
  const { explorerService } = useTitles();
  const [items, setItems] = useState<readonly MediaItem[] | null>(null);
  const [attempt, setAttempt] = useState(0);
  const [askAgain] = useState(() => new AskAgain({ ask: () => setAttempt((before) => before + 1) }));
  useAskAgain(askAgain);
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads again with each attempt
  useEffect(() => {
    if (!tmdbId) return;
    let isCurrent = true;
    void explorerService.getSimilarItems(tmdbLookupId(tmdbId), kind).then((found) => {
      if (!isCurrent) return;
      if (found) askAgain.reset();
      else askAgain.failed();
      setItems((before) => (found?.length ? found : (before ?? [])));
    });
    return () => {
      isCurrent = false;
    };
  }, [explorerService, askAgain, tmdbId, kind, attempt]);
  return tmdbId || !hasDetails ? items : NOTHING;
}
