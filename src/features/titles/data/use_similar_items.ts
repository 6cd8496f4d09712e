import { useEffect, useState } from 'react';
import type { TitleKind } from '#core/titles.ts';
import { type MediaItem, tmdbLookupId } from '#features/metadata';
import { useTitles } from '../titles_services.ts';

/**
 * The titles that resemble one of the playlist, or null while they are loading. Without a TMDB id the
 * backend identifies it by `ownId`.
 */
export function useSimilarItems(kind: TitleKind, tmdbId: number | null, ownId: number) {
  const { explorerService } = useTitles();
  const [items, setItems] = useState<readonly MediaItem[] | null>(null);
  const key = tmdbId ? tmdbLookupId(tmdbId) : String(ownId);
  useEffect(() => {
    let isCurrent = true;
    void explorerService
      .getSimilarItems(key, kind)
      .then((found) => isCurrent && setItems((before) => (found.length > 0 ? found : (before ?? []))));
    return () => {
      isCurrent = false;
    };
  }, [explorerService, key, kind]);
  return items;
}
