import { useEffect } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';
import type { TmdbImages } from '../records/media_item.ts';
import type { NamedTitle } from './shown_titles.ts';
import { useShownTitle } from './use_shown_title.ts';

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
  useEffect(() => originalTitles.enqueueTitle(tmdbId ?? 0, kind), [originalTitles, tmdbId, kind]);
  const original = useNotifier(originalTitles, (resolver) =>
    tmdbId && !resolver.isResolverSettled(tmdbId, kind)
      ? null
      : (resolver.originalTitleFor(tmdbId ?? 0, kind) ?? ''),
  );
  const hasLogo = Boolean(logoUrl || images?.logos.length);
  if (hasLogo || images === null) return name;
  return images === undefined || original === null ? null : original || name;
}
