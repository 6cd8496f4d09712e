import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type TitleIdentities, useMetadata } from '#features/metadata';
import { showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLibrary } from '../library_services.ts';
import type { NewBookmark } from '../services/bookmark.ts';
import type { FavouriteItem } from '../services/favourite_item.ts';
import type { BookmarkStore } from '../stores/bookmark_store.ts';

/**
 * The state and action of a title page's heart. `item` is null while the title is unknown. `removalToast` is
 * the style of the toast after a removal.
 */
export function useDetailFavourite(item: FavouriteItem | null, removalToast: 'info' | 'success' = 'success') {
  const { favourites } = useLibrary();
  const { t } = useTranslation();
  const screen = useScreen();
  const isFavourite = useNotifier(favourites, (f) => item !== null && f.isFavourite(item.tmdbId, item.kind));
  const [isBusy, setIsBusy] = useState(false);

  async function toggle(item: FavouriteItem) {
    setIsBusy(true);
    const isDone = await favourites.toggleVodFavourite(item);
    setIsBusy(false);
    if (!isDone) return;
    if (!isFavourite) showSuccessToast(screen, t('mediaDetail.addedToFavorites'));
    else
      (removalToast === 'info' ? showInfoToast : showSuccessToast)(
        screen,
        t('mediaDetail.removedFromFavorites'),
      );
  }
  return {
    isFavourite,
    isBusy,
    /** Undefined for a title without a TMDB id, by which favourites are known. */
    toggleDetailFavourite: item?.tmdbId ? () => void toggle(item) : undefined,
  };
}

interface WatchLaterOptions {
  confirms?: boolean;
  /** What the page calls the title, if not like the playlist. */
  name?: string;
}

/** The state and action of a watch-later button. */
export function useWatchLater(title: NewBookmark | null, options?: WatchLaterOptions) {
  const { identities } = useMetadata().shownTitles;
  // The TMDB id can be found while the title is on the screen.
  const isBookmarked = useNotifier(
    useLibrary().bookmarks,
    (b) => title !== null && isSaved(b, bookmarkOf(title, identities)),
  );
  return { isBookmarked, toggleWatchLater: useWatchLaterToggle(title, options) };
}

/** The action alone. A page can hold a hundred tiles, and they do not show whether their title is saved. */
export function useWatchLaterToggle(
  title: NewBookmark | null,
  { confirms = true, name }: WatchLaterOptions = {},
) {
  const { bookmarks } = useLibrary();
  const { identities } = useMetadata().shownTitles;
  const { t } = useTranslation();
  const screen = useScreen();
  return async () => {
    if (!title) return;
    const bookmark = bookmarkOf(title, identities);
    const wasSaved = isSaved(bookmarks, bookmark);
    const shown = { title: name ?? bookmark.title };
    if (!(await bookmarks.toggleBookmark(bookmark)) || !confirms) return;
    if (wasSaved) showInfoToast(screen, t('tvV2.catalog.laterRemoved', shown));
    else showSuccessToast(screen, t('tvV2.catalog.laterAdded', shown));
  };
}

const bookmarkOf = (title: NewBookmark, identities: TitleIdentities): NewBookmark => ({
  ...title,
  tmdbId: sureTmdbIdOf(title, identities),
});

const isSaved = (bookmarks: BookmarkStore, bookmark: NewBookmark) =>
  bookmarks.isBookmarked(bookmark.streamId, bookmark.mediaType, bookmark);

/**
 * Tiles only know the id that the list names. A guess is not saved, because the saved title finds it by its
 * name, and would keep it after it has been corrected.
 */
function sureTmdbIdOf(
  { mediaType: kind, title: listedName, year, tmdbId }: NewBookmark,
  identities: TitleIdentities,
) {
  const found = identities.find({ kind, listedName, year: Number(year) || null });
  if (found?.source === 'guess') return found.tmdbId === tmdbId ? undefined : tmdbId;
  return tmdbId ?? found?.tmdbId;
}
