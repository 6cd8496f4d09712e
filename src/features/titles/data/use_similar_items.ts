import { useEffect, useState } from 'react';
import type { TitleKind } from '#core/titles.ts';
import { type MediaItem, tmdbLookupId } from '#features/metadata';
import { useTitles } from '../titles_services.ts';

/** The titles that resemble one of the playlist. Without a TMDB id the backend identifies it by `ownId`. */
export function useSimilarItems(kind: TitleKind, tmdbId: number | null, ownId: number) {
  const { explorerService } = useTitles();
  const [items, setItems] = useState<readonly MediaItem[]>([]);
  const key = tmdbId ? tmdbLookupId(tmdbId) : String(ownId);
  useEffect(() => {
    let isCurrent = true;
    void explorerService
      .getSimilarItems(key, kind)
      .then((found) => isCurrent && found.length > 0 && setItems(found));
    return () => {
      isCurrent = false;
    };
  }, [explorerService, key, kind]);
  return items;
}
