import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { PlaylistStore } from '#features/playlists';
import type { Preferences } from '#platform/platform.ts';
import type { LiveTvStore } from '../live/live_tv_store.ts';
import type { FilmStore } from '../stores/film_store.ts';
import type { SeriesStore } from '../stores/series_store.ts';
import { forgetLastPlaylist, lastPlaylist, rememberLastPlaylist } from './last_playlist.ts';

const SHOW_STORED = { mode: 'swr' } as const;

export interface CatalogueStartOptions {
  playlists: Pick<PlaylistStore, 'activePlaylist' | 'subscribe'>;
  preferences: Preferences;
  userId: () => string | null;
  liveTv: LiveTvStore;
  films: FilmStore;
  series: SeriesStore;
  /** Such a device has too little memory to load films and series before they are needed. */
  isSmallDevice: boolean;
}

/** Shows the last used catalogue before the playlists are known, and loads the right one once they are. */
export class CatalogueStart {
  readonly #options: CatalogueStartOptions;
  readonly #stopListening: () => void;

  constructor(options: CatalogueStartOptions) {
    this.#options = options;
    this.#stopListening = options.playlists.subscribe(() => this.#remember());
  }

  /**
   * Reads stored copies only, while `session` is still being restored. They are dropped if it turns out
   * to belong to another user.
   */
  async showLastCatalogue(session: Promise<unknown>) {
    const { preferences, userId, liveTv, films, series, isSmallDevice } = this.#options;
    const last = lastPlaylist(preferences);
    const all = [liveTv, films, series];
    if (!last || all.some(({ activePlaylistId }) => activePlaylistId !== null)) return;
    const { playlistId } = last;
    for (const store of all) store.bindPlaylist(playlistId);
    const stored = (isSmallDevice ? [liveTv] : all).map((store) => store.showStoredItems());
    await session;
    if (last.userId !== userId()) {
      for (const store of all) if (store.activePlaylistId === playlistId) store.bindPlaylist(null);
      return;
    }
    await Promise.all(stored);
  }

  /**
   * Loads the lists of the active playlist, showing stored copies first. Small
   * devices pass `withTitles: false`.
   */
  async loadCatalogue({ withTitles = true } = {}) {
    const { liveTv, films, series } = this.#options;
    // Channels go first, because the much longer film list would delay them.
    await liveTv.showStoredItems();
    await Promise.all([
      liveTv.loadCategories(SHOW_STORED),
      liveTv.loadChannels(SHOW_STORED),
      films.loadCategories(SHOW_STORED),
      series.loadCategories(SHOW_STORED),
      withTitles && films.loadItems(SHOW_STORED),
      withTitles && series.loadItems(SHOW_STORED),
    ]);
  }

  /** Called at sign-out. */
  forget() {
    return forgetLastPlaylist(this.#options.preferences);
  }

  dispose() {
    this.#stopListening();
  }

  #remember() {
    const { playlists, preferences, userId } = this.#options;
    const user = userId();
    if (!playlists.activePlaylist || user === null) return;
    const last = { userId: user, playlistId: playlists.activePlaylist.id };
    // The next start shows the channels a little later then.
    void rememberLastPlaylist(preferences, last).catch(ignoreExpectedFailure);
  }
}
