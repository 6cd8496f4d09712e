import { useEffect, useState } from 'react';
import { AskAgain } from '#core/ask_again.ts';
import type { TitleKind } from '#core/titles.ts';
import type { MediaItem } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useTitles } from '../titles_services.ts';

const NOTHING: readonly MediaItem[] = [];

/**
 * The titles that resemble the one that the backend knows under this id, or null while they are loading. Without an id
 * there are none once the title's details have come, because these may name one.
 */
export function useSimilarItems(kind: TitleKind, itemId: string | null, hasDetails: boolean) {
  const { explorerService } = useTitles();
  const [items, setItems] = useState<readonly MediaItem[] | null>(null);
  const [attempt, setAttempt] = useState(0);
  const [askAgain] = useState(() => new AskAgain({ ask: () => setAttempt((before) => before + 1) }));
  useAskAgain(askAgain);
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads again with each attempt
  useEffect(() => {
    if (!itemId) return;
    let isCurrent = true;
    void explorerService.getSimilarItems(itemId, kind).then((found) => {
      if (!isCurrent) return;
      if (found) askAgain.reset();
      else askAgain.failed();
      setItems((before) => (found?.length ? found : (before ?? [])));
    });
    return () => {
      isCurrent = false;
    };
  }, [explorerService, askAgain, itemId, kind, attempt]);
  return itemId || !hasDetails ? items : NOTHING;
}
