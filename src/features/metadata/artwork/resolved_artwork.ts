import { useEffect } from 'react';
import type { TitleKind } from '#core/titles.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';
import type { TmdbImages } from '../records/media_item.ts';
import type { NamedTitle } from './shown_titles.ts';
import { useShownTitle } from './use_shown_title.ts';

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
 * The wide picture and year for a tile. The provider's picture is held back until TMDB has answered, so that
 * the tile does not swap pictures in front of the viewer.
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

/**
 * What the home calls a title where its logo would stand. That is the original name if TMDB has no logo.
 * Null until this is known, so that no foreign name shows up before a logo. `images` is undefined while they
 * load, and null if that failed.
 */
export function useHeroName(
  title: NamedTitle,
  images: TmdbImages | null | undefined,
  logoUrl?: string | null,
) {
  const { originalTitles } = useMetadata();
  const { name } = useShownTitle(title);
  const { kind, tmdbId } = title;
  const original = useNotifier(originalTitles, (resolver) =>
    tmdbId && !resolver.isResolverSettled(tmdbId, kind)
      ? null
      : (resolver.originalTitleFor(tmdbId ?? 0, kind) ?? ''),
  );
  const hasLogo = Boolean(logoUrl || images?.logos.length);
  if (hasLogo || images === null) return name;
  return images === undefined || original === null ? null : original || name;
}
