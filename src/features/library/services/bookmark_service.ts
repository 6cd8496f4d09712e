/*
 * Reads, adds and removes watch-later bookmarks through the backend client. Each method awaits one
 * request and passes the answer to a check or a row reader, which throws on failure. No list is
 * kept here.
 */
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkGone, readMembers } from '#core/net/response_envelope.ts';
import { requireRows } from '#core/read_values.ts';
import { type Bookmark, type NewBookmark, readBookmark } from './bookmark.ts';
import { checkAccepted } from './check_accepted.ts';

/** The backend's watch-later list. Every operation rejects with a `Failure` unless it succeeded. */
export class BookmarkService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'delete'>) {}

  async getBookmarks(signal?: AbortSignal) {
    const { items } = readMembers(await this.http.get('/bookmarks', { signal, isAboutPlaylist: true }));
    return requireRows(items, readBookmark);
  }

  async addBookmark(bookmark: NewBookmark) {
    // A full `Bookmark` also fits the parameter type. Its `createdAt` is blanked, and JSON leaves
    // out undefined members.
    const body = { ...bookmark, createdAt: undefined };
    checkAccepted(await this.http.post('/bookmarks', body, { changesPlaylist: true }));
  }

  async removeBookmark(streamId: number, mediaType: Bookmark['mediaType']) {
    // The type belongs to the path because a film and a series can have the same number.
    const path = pathTo('/bookmarks/:stream/:type', { stream: streamId, type: mediaType });
    checkGone(await this.http.delete(path, undefined, { changesPlaylist: true }));
  }
}
