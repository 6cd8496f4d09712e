import { useEffect, useState } from 'react';
import { useMetadata } from '../metadata_services.ts';
import { contentKey } from '../records/title_kind.ts';
import type { ArtworkRequest } from './resolved_artwork.ts';

const LONGEST_BLANK_MS = 2000;

/** TMDB's poster for a tile. Null while it is looked up; the tile's own picture when TMDB is slow or has none. */
export function useTmdbPoster({ tmdbId, kind, imageUrl }: ArtworkRequest) {
  const { titleArtwork, artworkUrls } = useMetadata();
  const id = tmdbId ?? 0;
  const own = imageUrl || null;
  const known = id < 1 || artworkUrls.isTmdbImageUrl(own) ? null : titleArtwork.cachedTmdbEntry(id, kind);
  const isUnknown = known === undefined;
  const [settled, setSettled] = useState<{ key: string } | null>(null);

  useEffect(() => {
    if (!isUnknown) return;
    let isCurrent = true;
    // A new object each time, so that a late poster replaces the tile's own picture.
    const settle = () => isCurrent && setSettled({ key: contentKey(kind, id) });
    const timer = setTimeout(settle, LONGEST_BLANK_MS);
    void titleArtwork.loadTmdbOnce(id, kind).then(settle);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [titleArtwork, id, kind, isUnknown]);

  return isUnknown && settled?.key !== contentKey(kind, id) ? null : (known ?? own);
}
