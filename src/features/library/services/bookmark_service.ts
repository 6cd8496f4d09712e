import type { BackendClient } from '#core/net/backend_client.ts';
import { checkSuccess, readData } from '#core/net/response_envelope.ts';
import { requireRows, rowOf } from '#core/read_values.ts';
import { type Bookmark, type NewBookmark, readBookmark } from './bookmark.ts';
import { checkAccepted } from './check_accepted.ts';

/** The backend's watch-later list. Every operation rejects with a `Failure` unless it succeeded. */
export class BookmarkService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'delete'>) {}

  async getBookmarks(signal?: AbortSignal) {
    const data = readData(await this.http.get('/bookmarks', { signal }));
    return requireRows(rowOf(data).items, readBookmark);
  }

  async addBookmark(bookmark: NewBookmark) {
    checkAccepted(await this.http.post('/bookmarks', { ...bookmark, createdAt: undefined }));
  }

  async removeBookmark(streamId: number, mediaType: Bookmark['mediaType']) {
    checkSuccess(await this.http.delete(`/bookmarks/${streamId}/${mediaType}`));
  }
}
