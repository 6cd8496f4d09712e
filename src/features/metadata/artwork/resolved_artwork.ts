import { useEffect } from 'react';
import type { TitleKind } from '#core/titles.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';

export interface ArtworkRequest {
  tmdbId: number | null | undefined;
  kind: TitleKind;
  /** The picture that the catalogue or the feed has for the title. */
  imageUrl: string | null | undefined;
}

interface ResolvedArtworkResult {
  readonly imageUrl: string | null;
  readonly year: number | null;
}

/**
 * The wide picture and year for a tile. The provider's picture is held back until TMDB has answered, so that the tile
 * does not swap pictures in front of the viewer.
 */
export function useResolvedArtwork({ tmdbId, kind, imageUrl }: ArtworkRequest): ResolvedArtworkResult {
  const { originalTitles, artworkUrls } = useMetadata();
  const id = tmdbId ?? 0;
  const own = imageUrl || null;
  useEffect(() => originalTitles.enqueueTitle(id, kind), [originalTitles, id, kind]);
  const year = useNotifier(originalTitles, (resolver) => resolver.resolverArtYear(id, kind));
  const shown = useNotifier(originalTitles, (resolver) => {
    if (id < 1 || artworkUrls.isTmdbImageUrl(own)) return own;
    return resolver.isResolverSettled(id, kind) ? (resolver.resolverBackdropUrl(id, kind) ?? own) : null;
  });
  return { imageUrl: shown, year };
}

/** The title in its original language once that is known, else the given one. */
export function useResolvedTitle(tmdbId: number | null | undefined, kind: TitleKind, title: string) {
  return useNotifier(
    useMetadata().originalTitles,
    (resolver) => resolver.originalTitleFor(tmdbId ?? 0, kind) ?? title,
  );
}
