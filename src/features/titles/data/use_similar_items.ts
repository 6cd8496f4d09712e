import { useEffect, useState } from 'react';
import type { TitleKind } from '#core/titles.ts';
import { type MediaItem, tmdbLookupId } from '#features/metadata';
import { useTitles } from '../titles_services.ts';

const NOTHING: readonly MediaItem[] = [];

/**
 * The titles that resemble one of the playlist, or null while they are loading. None are known without a TMDB id, for
 * which it waits until the title's details are there.
 */
export function useSimilarItems(kind: TitleKind, tmdbId: number | null, hasDetails: boolean) {
  const { explorerService } = useTitles();
  const [items, setItems] = useState<readonly MediaItem[] | null>(null);
  useEffect(() => {
    if (!tmdbId) return;
    let isCurrent = true;
    void explorerService
      .getSimilarItems(tmdbLookupId(tmdbId), kind)
      .then((found) => isCurrent && setItems((before) => (found.length > 0 ? found : (before ?? []))));
    return () => {
      isCurrent = false;
    };
  }, [explorerService, tmdbId, kind]);
  return tmdbId || !hasDetails ? items : NOTHING;
}
