import type { PreferencesStore } from '../../../platform/platform.ts';
import type { LiveChannel } from '../../../sources/catalogue/records.ts';
import { type CatalogueParts, CatalogueProvider } from '../providers/catalogue_provider.ts';
import type { LoadOptions } from '../providers/load_ticket.ts';

export interface LiveTvParts extends CatalogueParts {
  preferences: PreferencesStore;
}

/** The live channels of the active playlist. */
export class LiveTvProvider extends CatalogueProvider<'channels'> {
  readonly #preferences: PreferencesStore;
  #changeCounter = 0;
  #selectedCategoryId: string | null = null;

  constructor({ preferences, ...parts }: LiveTvParts) {
    super('channels', 'LiveTvProvider', parts);
    this.#preferences = preferences;
  }

  get channels() {
    return this.items;
  }
  get selectedCategoryId() {
    return this.#selectedCategoryId;
  }
  /** Views keep what they derived for as long as this stays the same. */
  get changeCounter() {
    return this.#changeCounter;
  }

  channelByStreamId(streamId: number) {
    return this.itemById(streamId);
  }

  /** Without a category, the one that was last chosen in this playlist. */
  async loadChannels({ category = null, ...options }: LoadOptions & { category?: string | null } = {}) {
    const { mode = 'cacheFirstOrFetch', force = false } = options;
    const isFresh = force || mode === 'forceFresh';
    if (this.isLoading && !isFresh) return;
    const isHeld = this.channels.length > 0 && mode === 'cacheFirstOrFetch' && !isFresh;
    this.#selectedCategoryId = category ?? (isHeld ? null : this.#lastCategoryId());
    this.markChanged();
    await this.loadItems(options);
  }
  refreshChannelsInBackground() {
    return this.refreshItemsInBackground();
  }
  /** At most once in ten minutes. */
  revalidateChannels() {
    return this.revalidate();
  }
  resetLiveTvProvider() {
    this.reset();
  }

  markChanged() {
    this.notifyListeners();
  }

  protected override notifyListeners() {
    this.#changeCounter++;
    super.notifyListeners();
  }

  protected override idsOf({ streamId }: LiveChannel) {
    return [streamId];
  }

  /** Also after a reset, which leaves no channels. */
  protected override onItemsChanged() {
    if (this.channels.length === 0) this.#selectedCategoryId = null;
  }

  #lastCategoryId() {
    const playlistId = this.activePlaylistId;
    return (playlistId && this.#preferences.getText(`live_last_category_${playlistId}`)) || null;
  }
}
