import type { TitleKind } from '#core/titles.ts';
import { type CatalogueServices, compareClientMatchItems } from '#features/catalogue';
import { type BackendTitle, contentKey } from '#features/metadata';
import { type PlaylistStore, playlistKey } from '#features/playlists';
import { titleMatchKey } from '#text/title_keys.ts';
import { type ReportHttp, sendReport } from './send_report.ts';

const MOST_ITEMS = 500;

interface ClientMatch {
  readonly tmdbId: number;
  readonly type: TitleKind;
  readonly serverAvailable: boolean;
  readonly streamId?: string;
  readonly method?: 'tmdb' | 'title';
}

type Candidate = Pick<BackendTitle, 'kind' | 'tmdbId' | 'title' | 'year' | 'isAvailableInPlaylist'>;

interface ClientMatchParts {
  http: ReportHttp;
  catalogueMatcher: Pick<CatalogueServices['catalogueMatcher'], 'warmTitleIndex' | 'find' | 'hides'>;
  films: Pick<CatalogueServices['films'], 'isLoaded'>;
  series: Pick<CatalogueServices['series'], 'isLoaded'>;
  playlists: Pick<PlaylistStore, 'activePlaylist'>;
  /** Another profile may hide other categories. */
  profileId: () => string | null;
}

/**
 * Tells the backend which titles of the home the playlist really has, since only the
 * device sees the whole playlist.
 */
export class ClientMatchReporter {
  /** The last report of each profile and playlist. */
  readonly #sent = new Map<string, string>();

  constructor(private readonly parts: ClientMatchParts) {}

  /** A report like the last one is not sent, unless that failed. Never rejects. */
  async sendClientMatches(candidates: readonly Candidate[]) {
    const { http, catalogueMatcher, films, series, playlists, profileId } = this.parts;
    const playlist = playlists.activePlaylist;
    if (!playlist || !films.isLoaded || !series.isLoaded) return;
    const playlistId = playlist.id;
    await catalogueMatcher.warmTitleIndex(candidates.map(({ title }) => title));
    if (playlistId !== playlists.activePlaylist?.id) return;
    const items = this.#itemsOf(candidates).sort(compareClientMatchItems);
    const report = { playlistId, items };
    const signature = playlistKey(playlist) + JSON.stringify(items);
    const key = `${profileId()} ${playlistId}`;
    if (items.length === 0 || this.#sent.get(key) === signature) return;
    this.#sent.set(key, signature);
    const isSent = await sendReport(http, '/explorer/client-matches', report);
    if (!isSent && this.#sent.get(key) === signature) this.#sent.delete(key);
  }

  #itemsOf(candidates: readonly Candidate[]) {
    const { catalogueMatcher } = this.parts;
    const items = new Map<string, ClientMatch>();
    for (const { kind, tmdbId, title, year, isAvailableInPlaylist } of candidates) {
      if (items.size === MOST_ITEMS) break;
      if (tmdbId === null) continue;
      const key = contentKey(kind, tmdbId);
      if (items.has(key)) continue;
      const wanted = { kind, tmdbId, title, year };
      const found = catalogueMatcher.find(wanted);
      const item = { tmdbId, type: kind, serverAvailable: isAvailableInPlaylist === true };
      if (found.status === 'listed')
        items.set(key, {
          ...item,
          streamId: String(found.entry.id),
          method: found.method === 'tmdb' ? 'tmdb' : 'title',
        });
      // A portal is never wholly known, and a title without a key cannot be looked up by name: a miss proves nothing.
      else if (catalogueMatcher.hides(wanted) || (found.status === 'missing' && titleMatchKey(title)))
        items.set(key, item);
    }
    return [...items.values()];
  }
}
