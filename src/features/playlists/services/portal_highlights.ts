import { HOUR_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { toFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { PlaylistStore } from '../stores/playlist_store.ts';

export interface PortalHighlightsOptions {
  http: Pick<BackendClient, 'post'>;
  portal: Pick<PortalClient, 'newestTitles'>;
  playlists: Pick<PlaylistStore, 'activePlaylist'>;
}

const BETWEEN_REPORTS_MS = 6 * HOUR_MS;
const log = createLog('PortalHighlights');

/**
 * Tells the backend which titles are new in the active portal. Without film data it makes the home of them,
 * and it opens no session of its own there.
 */
export class PortalHighlights {
  readonly #sentAt = new Map<string, number>();

  constructor(private readonly options: PortalHighlightsOptions) {}

  /** Never rejects. What was not delivered is sent at the next opportunity. */
  async send() {
    const { http, portal, playlists } = this.options;
    const playlist = playlists.activePlaylist;
    if (playlist?.type !== 'macPortal' || playlist.hasFilmData) return;
    const { id } = playlist;
    if (Date.now() - (this.#sentAt.get(id) ?? 0) < BETWEEN_REPORTS_MS) return;
    this.#sentAt.set(id, Date.now());
    try {
      const items = await portal.newestTitles();
      // Null when another portal has taken the place of this one.
      if (!items?.length) throw new Failure('unavailable');
      const { status } = await http.post(pathTo('/playlists/:id/newest-titles', { id }), { items });
      if (status !== 200) throw new Failure('unavailable');
    } catch (error) {
      log('not told:', toFailure(error).code);
      this.#sentAt.delete(id);
    }
  }
}
