import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveTvProvider } from '#features/catalogue';
import type { PlaylistProvider } from '#features/playlists';

export type TvViewMode = 'channels' | 'epgGrid';

interface LiveViewParts {
  liveTv: LiveTvProvider;
  playlists: Pick<PlaylistProvider, 'activePlaylist'>;
}

/** The view mode of the live screens and the loads that they start. The results are held by `liveTv`. */
export class LiveView extends ChangeNotifier {
  readonly #parts: LiveViewParts;
  #viewMode: TvViewMode = 'channels';
  #generation: number;
  readonly #stopListening: () => void;

  constructor(parts: LiveViewParts) {
    super();
    this.#parts = parts;
    const { liveTv } = parts;
    this.#generation = liveTv.loadGeneration;
    // Another playlist or viewer may have no guide.
    this.#stopListening = liveTv.subscribe(() => {
      if (liveTv.loadGeneration === this.#generation) return;
      this.#generation = liveTv.loadGeneration;
      this.setLiveViewMode('channels');
    });
  }

  get viewMode() {
    return this.#viewMode;
  }

  setLiveViewMode(mode: TvViewMode) {
    if (mode === this.#viewMode) return;
    this.#viewMode = mode;
    this.notifyListeners();
  }

  /** Loads whatever the screen needs that has not been requested yet. */
  loadMissing() {
    const { liveTv, playlists } = this.#parts;
    if (!playlists.activePlaylist) return;
    if (liveTv.visibleLiveCategories().length === 0 && !liveTv.isLoadingCategories) {
      void liveTv.loadCategories();
      if (liveTv.channels.length === 0) void liveTv.loadChannels();
    }
    if (liveTv.favoriteChannels().length === 0 && !liveTv.favoritesLoading)
      void liveTv.loadFavoriteChannels();
  }

  /** Loads again after a failure or an empty result. */
  retry() {
    const { liveTv } = this.#parts;
    void liveTv.loadCategories({ force: true });
    void liveTv.loadChannels({ force: true, category: liveTv.selectedCategoryId });
  }

  /** Reloads everything in view, programmes included. */
  refresh() {
    const { liveTv } = this.#parts;
    liveTv.resetEpgState();
    void liveTv.loadChannels({ force: true, category: liveTv.selectedCategoryId });
    void liveTv.loadFavoriteChannels();
  }

  override dispose() {
    this.#stopListening();
    super.dispose();
  }
}
