import { bootBookmarksKey } from '#core/auth/boot_snapshot_keys.ts';
import type { Viewer } from '#core/auth/viewer.ts';
import { OptimisticResource } from '#core/optimistic_resource.ts';
import { parseJson } from '#core/parse_json.ts';
import { readRows } from '#core/read_values.ts';
import type { StoredCopy } from '#core/resource.ts';
import type { Preferences } from '#platform/platform.ts';
import { stableNumber } from '#text/stable_number.ts';
import { shownTitle } from '#text/title_names.ts';
import { parseYearLoose } from '#text/title_years.ts';
import { isSameTitle, type SavedTitle } from '../rules/compare_saved.ts';
import {
  type Bookmark,
  keyOfBookmark,
  type NewBookmark,
  readBookmark,
  writeBookmark,
} from '../services/bookmark.ts';
import type { BookmarkService } from '../services/bookmark_service.ts';

/** What the caller knows of the title behind a stream id. Playlists reuse their ids for other titles. */
type ExpectedTitle = Partial<Pick<Bookmark, 'title' | 'tmdbId' | 'year'>>;

interface BookmarkStoreOptions {
  service: BookmarkService;
  preferences: Preferences;
  viewer: () => Viewer | null;
  /** Tells the viewer that a change did not hold. */
  onRefused: () => void;
}

type Bookmarks = readonly Bookmark[];
const NONE: Bookmarks = [];

/**
 * The profile's watch-later list, newest first. Changes show at once and are reverted
 * if the backend refuses them.
 */
export class BookmarkStore extends OptimisticResource<Bookmarks, Viewer> {
  constructor(private readonly parts: BookmarkStoreOptions) {
    super({
      scope: parts.viewer,
      fetch: (_, signal) => parts.service.getBookmarks(signal),
      maxAgeMs: 0,
      stored: localCopy(parts.preferences),
      placeholder: () => NONE,
      askAgain: {},
      onRefused: parts.onRefused,
    });
  }

  get bookmarks() {
    return this.shown;
  }

  isBookmarked(streamId: number, mediaType: Bookmark['mediaType'], expected?: ExpectedTitle) {
    return this.#savedAs(streamId, mediaType, expected).length > 0;
  }

  /** Shows the local copy first, then the backend's list. Never rejects. */
  loadBookmarks() {
    return this.refresh();
  }

  /** Like the two operations behind it, this resolves to whether the backend accepted the change. */
  async toggleBookmark(bookmark: NewBookmark) {
    const saved = this.#savedAs(bookmark.streamId, bookmark.mediaType, bookmark);
    const [first] = saved;
    if (!first) return this.addBookmarkItem(bookmark);
    // A single change, whose refusal is told once.
    return this.edit(
      keyOfBookmark(first),
      (bookmarks) => saved.reduce(without, bookmarks),
      () =>
        Promise.all(saved.map((each) => this.parts.service.removeBookmark(each.streamId, each.mediaType))),
    );
  }

  async addBookmarkItem(given: NewBookmark) {
    if (this.isBookmarked(given.streamId, given.mediaType, given)) return true;
    const bookmark = { ...given, streamId: this.#freeIdFor(given) };
    const added = { ...bookmark, createdAt: Date.now() };
    return this.edit(
      keyOfBookmark(bookmark),
      (bookmarks) => [added, ...without(bookmarks, bookmark)],
      () => this.parts.service.addBookmark(bookmark),
    );
  }

  removeBookmarkItem(streamId: number, mediaType: Bookmark['mediaType']) {
    const removed = { streamId, mediaType };
    return this.edit(
      keyOfBookmark(removed),
      (bookmarks) => without(bookmarks, removed),
      () => this.parts.service.removeBookmark(streamId, mediaType),
    );
  }

  /** For another playlist, in which the stored stream ids would name other titles. */
  async forgetLocalCopy() {
    const viewer = this.parts.viewer();
    if (viewer?.profileId)
      await this.parts.preferences.remove(bootBookmarksKey(viewer.userId, viewer.profileId));
  }

  /** The backend keeps one title under an id, but another playlist can use it for another title. */
  #freeIdFor({ streamId, mediaType, tmdbId, title }: NewBookmark) {
    const isTaken = this.bookmarks.some((each) => each.streamId === streamId && each.mediaType === mediaType);
    return isTaken ? -(tmdbId || stableNumber(title)) : streamId;
  }

  /** A title can be saved under any version's stream id, or under its TMDB id while the playlist lacked it. */
  #savedAs(
    streamId: number,
    mediaType: Bookmark['mediaType'],
    { title = '', ...expected }: ExpectedTitle = {},
  ) {
    const wanted = bookmarkedTitle({ ...expected, title, mediaType, streamId });
    const titleOf = (each: Bookmark) => bookmarkedTitle(hasFormerId(each) ? { ...each, streamId } : each);
    return this.bookmarks.filter((each) => isSameTitle(titleOf(each), wanted));
  }
}

const bookmarkedTitle = ({ mediaType, title, tmdbId, year, streamId }: NewBookmark): SavedTitle => ({
  kind: mediaType,
  name: title,
  tmdbId,
  year: parseYearLoose(year),
  ids: [streamId],
});

/**
 * In M3U lists the ids of series come from their names, so a series whose name is
 * read better now has a new one.
 */
const hasFormerId = ({ mediaType, title }: Bookmark) => mediaType === 'series' && shownTitle(title) !== title;

const without = (bookmarks: Bookmarks, removed: Pick<Bookmark, 'streamId' | 'mediaType'>) =>
  bookmarks.filter((each) => keyOfBookmark(each) !== keyOfBookmark(removed));

const localCopy = (preferences: Preferences): StoredCopy<Bookmarks, Viewer> => ({
  async read({ userId, profileId }) {
    const rows = profileId && parseJson(preferences.getText(bootBookmarksKey(userId, profileId)));
    const value = readRows(rows, readBookmark);
    return value.length > 0 ? { value, ageMs: 0 } : null;
  },
  async write({ userId, profileId }, bookmarks) {
    if (profileId)
      await preferences.set(
        bootBookmarksKey(userId, profileId),
        JSON.stringify(bookmarks.map(writeBookmark)),
      );
  },
});
