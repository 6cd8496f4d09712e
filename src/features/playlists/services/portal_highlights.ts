import type * as Api from '#api/index.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { toFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { Failure } from '#platform/contract.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { HiddenCategory } from '#text/hidden_ids.ts';
import type { PlaylistStore } from '../stores/playlist_store.ts';
import { type ListedTitles, listedHighlights } from './listed_highlights.ts';
import { playlistKey } from './playlist.ts';

export interface PortalHighlightsOptions {
  http: Pick<BackendClient, 'post'>;
  portal: Pick<PortalClient, 'newestTitles'>;
  playlists: Pick<PlaylistStore, 'activePlaylist'>;
  profileId: () => string | null;
  /** The categories that the viewer has hidden. */
  hidden: (kind: TitleKind) => readonly HiddenCategory[];
  /** What the device shows of films and series. Null until both lists are there. */
  lists: () => readonly ListedTitles[] | null;
}

interface Newest {
  readonly titles: readonly Api.PortalTitle[];
  /** The categories for adults. */
  readonly adultIds: ReadonlySet<string>;
}

interface Report {
  readonly at: number;
  /** The playlist as it was added, and what the viewer hides in it. */
  readonly of: string;
  /** Whether nothing is to follow when the lists are there. */
  isWhole: boolean;
  /** Null until the portal has told them. */
  newest: Newest | null;
}

const BETWEEN_REPORTS_MS = 6 * HOUR_MS;
const MOST_OF_KIND = 50;
const MOST_TITLES = 1000;
/** Of a backend that wants fewer titles. */
const TOO_MANY = [400, 413, 422];
const log = createLog('PortalHighlights');

/**
 * Tells the backend which titles are new in the active portal, and which ones the device knows besides, because the
 * backend opens no session of its own there. It makes the home of them without film data, and while these are away.
 */
export class PortalHighlights {
  /** The last report of each profile and playlist, because each profile hides other categories. */
  readonly #sent = new Map<string, Report>();

  constructor(private readonly options: PortalHighlightsOptions) {}

  /**
   * Returns whether the backend has been told something. Never rejects. The newest titles of a new portal do not wait for
   * its lists, with which a second report follows. What was not delivered is sent at the next opportunity, and other
   * titles may count once the viewer has hidden other categories. A backend without the call is asked as seldom as others
   * are told.
   */
  async send() {
    const { http, playlists, hidden: hiddenOf } = this.options;
    const playlist = playlists.activePlaylist;
    if (playlist?.type !== 'macPortal') return false;
    const { id } = playlist;
    const profileId = this.options.profileId();
    const key = `${profileId} ${id}`;
    const hidden = (['movie', 'series'] as const).map((kind) => JSON.stringify(hiddenOf(kind)));
    const of = [playlistKey(playlist), ...hidden].join('|');
    const lists = this.options.lists();
    const known = this.#sent.get(key);
    const last = known?.of === of && isYoungerThan(BETWEEN_REPORTS_MS, known.at) ? known : null;
    if (last && (last.isWhole || !lists)) return false;
    const report: Report = { at: Date.now(), of, isWhole: lists !== null, newest: last?.newest ?? null };
    this.#sent.set(key, report);
    try {
      report.newest ??= await this.#readNewest();
      const { titles: newest, adultIds } = report.newest;
      // There are none when another portal has taken the place of this one.
      if (newest.length === 0) throw new Failure('unavailable');
      // The lists have come meanwhile, and a longer report is on its way.
      if (this.#sent.get(key) !== report) return false;
      // The backend would file them under the profile that is active by now, which may hide some.
      if (this.options.profileId() !== profileId) throw new Failure('aborted');
      const path = pathTo('/playlists/:id/newest-titles', { id });
      const most = MOST_TITLES - newest.length;
      const items = [...newest, ...listedHighlights(lists ?? [], { adultIds, told: newest, most })];
      let { status } = await http.post(path, { items });
      if (TOO_MANY.includes(status) && items.length > newest.length)
        ({ status } = await http.post(path, { items: newest }));
      if (status === 404) {
        report.isWhole = true;
        return false;
      }
      if (status !== 200) throw new Failure('unavailable');
      return true;
    } catch (error) {
      log('not told:', toFailure(error).code);
      if (this.#sent.get(key) === report) this.#sent.delete(key);
      return false;
    }
  }

  async #readNewest(): Promise<Newest> {
    const { portal, hidden } = this.options;
    const series = await portal.newestTitles('series', hidden('series'));
    const films = await portal.newestTitles('movie', hidden('movie'));
    return {
      titles: [films, series].flatMap((newest) => newest?.described.slice(0, MOST_OF_KIND) ?? []),
      adultIds: new Set([films, series].flatMap((newest) => newest?.adultIds ?? [])),
    };
  }
}
