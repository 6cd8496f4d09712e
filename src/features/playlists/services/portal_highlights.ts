import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { toFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { Failure } from '#platform/contract.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { PlaylistStore } from '../stores/playlist_store.ts';

export interface PortalHighlightsOptions {
  http: Pick<BackendClient, 'post'>;
  portal: Pick<PortalClient, 'newestTitles'>;
  playlists: Pick<PlaylistStore, 'activePlaylist'>;
  profileId: () => string | null;
  /** The categories that the viewer has hidden. */
  hiddenIds: (kind: TitleKind) => ReadonlySet<string>;
}

const BETWEEN_REPORTS_MS = 6 * HOUR_MS;
const MOST_OF_KIND = 50;
const log = createLog('PortalHighlights');

/**
 * Tells the backend which titles are new in the active portal, where it opens no session of its own. It makes the home
 * of them without film data, and while these are away.
 */
export class PortalHighlights {
  /** The last report of each profile and playlist, because each profile hides other categories. */
  readonly #sent = new Map<string, { at: number; hidden: string }>();

  /** Set when the backend has said that it lacks the call, as hosted ones do. */
  #isRefused = false;

  constructor(private readonly options: PortalHighlightsOptions) {}

  /**
   * Returns whether the backend has been told something. Never rejects. What was not delivered is sent at the
   * next opportunity, and other titles may count once the viewer has hidden other categories.
   */
  async send() {
    const { http, portal, playlists, hiddenIds } = this.options;
    const playlist = playlists.activePlaylist;
    if (playlist?.type !== 'macPortal' || this.#isRefused) return false;
    const { id } = playlist;
    const profileId = this.options.profileId();
    const chosen = { movie: hiddenIds('movie'), series: hiddenIds('series') };
    const hidden = [chosen.movie, chosen.series].map((ids) => [...ids].sort().join()).join('|');
    const key = `${profileId} ${id}`;
    const last = this.#sent.get(key);
    if (last && last.hidden === hidden && isYoungerThan(BETWEEN_REPORTS_MS, last.at)) return false;
    this.#sent.set(key, { at: Date.now(), hidden });
    try {
      const newest = async (kind: TitleKind) =>
        (await portal.newestTitles(kind, chosen[kind]))?.described ?? [];
      const [series, films] = [await newest('series'), await newest('movie')];
      const items = [...films.slice(0, MOST_OF_KIND), ...series.slice(0, MOST_OF_KIND)];
      // There are none when another portal has taken the place of this one.
      if (items.length === 0) throw new Failure('unavailable');
      // The backend would file them under the profile that is active by now, which may hide some.
      if (this.options.profileId() !== profileId) throw new Failure('aborted');
      const { status } = await http.post(pathTo('/playlists/:id/newest-titles', { id }), { items });
      this.#isRefused = status === 404;
      if (status !== 200) throw new Failure('unavailable');
      return true;
    } catch (error) {
      log('not told:', toFailure(error).code);
      this.#sent.delete(key);
      return false;
    }
  }
}
