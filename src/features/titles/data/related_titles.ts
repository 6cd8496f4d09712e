import { useEffect } from 'react';
import { type CatalogueTitle, idOfTitle, useCatalogueMatcher } from '#features/catalogue';
import type { MediaItem } from '#features/metadata';
import { catalogueDisplayTitle, kindOfTitle, posterOfTitle } from '#features/posters';
import { useTitles } from '../titles_services.ts';

/** A title under "More like this". */
export interface RelatedTitle extends Pick<MediaItem, 'title' | 'kind' | 'tmdbId' | 'imageUrl'> {
  readonly key: string;
  /** The active playlist does not have it. */
  readonly isMissing?: boolean;
  readonly open: () => void;
}

export const relatedEntry = (entry: CatalogueTitle, open: () => void): RelatedTitle => ({
  key: `listed ${idOfTitle(entry)}`,
  title: catalogueDisplayTitle(entry),
  kind: kindOfTitle(entry),
  tmdbId: entry.tmdbId,
  imageUrl: posterOfTitle(entry),
  open,
});

/** Similar titles from TMDB, without those in `shownIds`. The ones that the active playlist has come first. */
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
  const isListed = ({ kind, tmdbId, title, year, isAvailableInPlaylist }: MediaItem) =>
    matcher.isInActivePlaylist({ kind, tmdbId, title, year, isAvailableInPlaylist });
  return (items ?? [])
    .filter(({ tmdbId }) => !tmdbId || !shownIds.includes(tmdbId))
    .toSorted((a, b) => Number(isListed(b)) - Number(isListed(a)))
    .map((item) => {
      const { id, kind, tmdbId, title, imageUrl } = item;
      const isMissing = matcher.canTellMissing && !isListed(item);
      return { key: `${kind} ${id}`, title, kind, tmdbId, imageUrl, isMissing, open: () => open(item) };
    });
}
