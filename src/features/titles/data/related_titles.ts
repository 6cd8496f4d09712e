import { useEffect } from 'react';
import { type CatalogueTitle, knownTitle, useCatalogueMatcher } from '#features/catalogue';
import type { MediaItem, NamedTitle } from '#features/metadata';
import { useTitles } from '../titles_services.ts';

/** A title under "More like this". */
export interface RelatedTitle extends NamedTitle {
  readonly key: string;
  /** The active playlist does not have it. */
  readonly isMissing?: boolean;
  readonly open: () => void;
}

export const relatedEntry = (
  entry: CatalogueTitle,
  playlistId: string | undefined,
  open: () => void,
): RelatedTitle => ({
  ...knownTitle(entry, playlistId ?? ''),
  key: `listed ${entry.id}`,
  open,
});

/**
 * Similar titles from TMDB, without those in `shownIds` and what the viewer hides. The ones that the active playlist
 * has come first.
 */
export function useRelatedItems(
  items: readonly MediaItem[] | null,
  shownIds: readonly (number | null | undefined)[],
  open: (item: MediaItem) => void,
): RelatedTitle[] {
  const matcher = useCatalogueMatcher();
  const { catalogueMatcher } = useTitles();
  useEffect(() => {
    if (items?.length) void catalogueMatcher.warmTitleIndex(items.map(({ title }) => title));
  }, [catalogueMatcher, items]);
  return matcher
    .shown(items ?? [])
    .filter(({ tmdbId }) => !tmdbId || !shownIds.includes(tmdbId))
    .map((item) => ({ item, availability: matcher.availability(item) }))
    .sort((a, b) => Number(b.availability === 'listed') - Number(a.availability === 'listed'))
    .map(({ item, availability }) => ({
      ...item,
      key: `${item.kind} ${item.id}`,
      isMissing: availability === 'missing',
      open: () => open(item),
    }));
}
