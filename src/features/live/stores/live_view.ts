import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { PlaylistStore } from '#features/playlists';

export type TvViewMode = 'channels' | 'epgGrid';

const SWITCH_MS = 3000;

interface LiveViewParts {
  liveTv: LiveTvStore;
  playlists: Pick<PlaylistStore, 'activePlaylist'>;
}

/** The view mode of the live screens and the loads that they start. The results are held by `liveTv`. */
export class LiveView extends ChangeNotifier {
  readonly #parts: LiveViewParts;
  #viewMode: TvViewMode = 'channels';
  #generation: number;
  #isOpened = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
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
      // Whoever switches the playlist loads its channels. This is for switches made elsewhere.
      clearTimeout(this.#timer);
      if (this.#isOpened) this.#timer = setTimeout(() => this.loadMissing(), SWITCH_MS);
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
    this.#isOpened = true;
    if (!playlists.activePlaylist) return;
    if (liveTv.categories.length === 0 && !liveTv.isLoadingCategories) void liveTv.loadCategories();
    if (liveTv.channels.length === 0) void liveTv.loadChannels();
    if (liveTv.favouriteKnowledge !== 'whole') void liveTv.loadFavouriteChannels();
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
    liveTv.renewProgrammes();
    void liveTv.loadChannels({ force: true, category: liveTv.selectedCategoryId });
    void liveTv.loadFavouriteChannels();
  }

  override dispose() {
    clearTimeout(this.#timer);
    this.#stopListening();
    super.dispose();
  }
}
