import type { KnownTitle, TitleKind } from '#core/titles.ts';
import type { Bookmark, NewBookmark } from '../services/bookmark.ts';
import {
  kindOfEntry,
  type UpcomingEpisode,
  type WatchProgressItem,
} from '../services/watch_progress_item.ts';

interface Saved {
  readonly tmdbId?: number | undefined;
  readonly posterUrl?: string | undefined;
  readonly backdropUrl?: string | undefined;
}

/** Entries are saved under the playlist's name. */
const savedTitle = (kind: TitleKind, listedName: string, saved: Saved): KnownTitle => ({
  kind,
  listedName,
  title: listedName,
  tmdbId: saved.tmdbId ?? null,
  year: null,
  posterUrl: saved.posterUrl || null,
  backdropUrl: saved.backdropUrl || null,
});

/** The film or the series that was watched. */
export const titleOfProgress = (entry: WatchProgressItem) =>
  savedTitle(kindOfEntry(entry), entry.title, entry);

export const titleOfUpcoming = (episode: UpcomingEpisode) => savedTitle('series', episode.title, episode);

export const titleOfBookmark = (bookmark: Bookmark): KnownTitle => ({
  ...savedTitle(bookmark.mediaType, bookmark.title, bookmark),
  year: Number(bookmark.year) || null,
});

/**
 * The title as it is saved for later, under the playlist's name. `streamId` is the id
 * of the film or the series.
 */
export const newBookmark = (
  title: KnownTitle & { readonly rating?: number | null },
  streamId: number,
): NewBookmark => ({
  streamId,
  mediaType: title.kind,
  title: title.listedName ?? title.title,
  posterUrl: title.posterUrl ?? undefined,
  backdropUrl: title.backdropUrl ?? undefined,
  year: title.year?.toString(),
  rating: title.rating ?? undefined,
  tmdbId: title.tmdbId ?? undefined,
});
