import { toFailure } from '#core/services/failure.ts';
import type { PreferencesStore } from '#platform/platform.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { GuidePrefetch } from '../guide/guide_prefetch.ts';
import type { GuideService } from '../guide/guide_service.ts';
import type { Programme } from '../guide/programme.ts';
import { ProgrammeGuide } from '../guide/programme_guide.ts';
import { Replays } from '../guide/replays.ts';
import { splitCategoryIds } from '../hidden/hidden_categories.ts';
import { type CatalogueParts, CatalogueProvider } from '../providers/catalogue_provider.ts';
import type { LoadOptions } from '../providers/load_ticket.ts';
import { ChannelIndex, categoriesOf } from './channel_index.ts';
import { LiveFavorites, type Viewer } from './live_favorites.ts';
import type { LiveTvService } from './live_tv_service.ts';
import { RecentChannels } from './recent_channels.ts';

const LAST_CATEGORY = 'live_last_category_';

export interface LiveTvParts extends CatalogueParts {
  preferences: PreferencesStore;
  service: LiveTvService;
  guideService: GuideService;
  isLowTierTv: boolean;
  viewer: () => Viewer;
  /** The word before the time of a programme that ran the day before. */
  yesterdayText: () => string;
}

/** The live channels of the active playlist, with the viewer's favourites, his last channels and their programmes. */
export class LiveTvProvider extends CatalogueProvider<'channels'> {
  readonly #parts: LiveTvParts;
  readonly #favorites: LiveFavorites;
  readonly #recents: RecentChannels;
  readonly #guide: ProgrammeGuide;
  readonly #replays: Replays;
  readonly #prefetch: GuidePrefetch;
  #changeCounter = 0;
  #selectedCategoryId: string | null = null;
  /** That of the last list serves until there is a new one: it finds what is still there. */
  #byFavoriteKey = ChannelIndex.ofCategories([]);

  constructor(parts: LiveTvParts) {
    super('channels', 'LiveTvProvider', parts);
    this.#parts = parts;
    const { cacheManager, isLowTierTv } = parts;
    this.#favorites = new LiveFavorites(parts);
    this.#recents = new RecentChannels({
      ...parts,
      scope: () => this.#scope(),
      isKnown: (streamId) => this.channelByStreamId(streamId) !== null,
    });
    const streamsOf = (id: number) => this.channelByStreamId(id)?.resolutions ?? [];
    const { guideService: service, yesterdayText } = parts;
    this.#guide = new ProgrammeGuide({ cacheManager, isLowTierTv, service, streamsOf });
    this.#replays = new Replays({ service, guide: this.#guide, streamsOf, yesterdayText });
    this.#guide.servePlaylist(this.activePlaylistId);
    this.#prefetch = new GuidePrefetch({
      guide: this.#guide,
      isLowTierTv,
      channels: () => this.channels,
      favorites: () => this.favoriteChannels(),
    });
    this.#favorites.subscribe(() => this.#dropView('favorites'));
    this.#recents.subscribe(() => this.#dropView('recents'));
    this.#guide.subscribe(() => this.notifyListeners());
  }

  get channels() {
    return this.items;
  }
  /** Null for all channels, "favorites", "recents", or the ids of one or, separated by commas, several categories. */
  get selectedCategoryId() {
    return this.#selectedCategoryId;
  }
  /** Grows with every change. */
  get changeCounter() {
    return this.#changeCounter;
  }
  get favoritesLoading() {
    return this.#favorites.isLoading;
  }

  channelByStreamId(streamId: number) {
    return this.itemById(streamId);
  }

  visibleLiveCategories() {
    return this.visibleCategories();
  }
  visibleChannels() {
    return this.visibleItems();
  }
  /** Those of the selected category. All these lists stay the same until what they show changes. */
  channelsForSelectedCategory() {
    const selected = this.#selectedCategoryId;
    if (selected === null) return this.visibleChannels();
    if (selected === 'favorites') return this.favoriteChannels();
    if (selected === 'recents') return this.recentChannels();
    return this.#channelsIn(splitCategoryIds(selected));
  }
  /** Those that share a category with this one, which is among them. */
  channelsInCategories(channel: LiveChannel) {
    return this.#channelsIn(categoriesOf(channel));
  }
  /** Also those of hidden categories: the viewer chose them. */
  favoriteChannels(): readonly LiveChannel[] {
    return this.kept('favorites', () =>
      this.#byFavoriteKey
        .find(this.#favorites.keys)
        .flatMap(({ streamId }) => this.channelByStreamId(streamId) ?? []),
    );
  }
  /** The last one first. */
  recentChannels(): readonly LiveChannel[] {
    return this.kept('recents', () => this.#recents.ids.flatMap((id) => this.channelByStreamId(id) ?? []));
  }

  /** Remembered for this playlist. */
  async selectLiveCategory(value: string | null) {
    if (value === this.#selectedCategoryId) return;
    this.#selectedCategoryId = value;
    const { preferences } = this.#parts;
    const key = this.#lastCategoryKey();
    if (key) void (value === null ? preferences.remove(key) : preferences.set(key, value)).catch(toFailure);
    this.markChanged();
    if (this.channels.length === 0) await this.loadChannels({ category: value });
  }

  isFavoriteChannel(channel: LiveChannel) {
    return this.#favorites.has(channel);
  }
  async loadFavoriteChannels() {
    await this.#favorites.load();
    this.scheduleFavoriteEpgPrefetch();
  }
  /** Shown at once, and taken back when the backend refuses it. Answers whether it stays. */
  async toggleLiveFavorite(channel: LiveChannel) {
    const isSaved = await this.#favorites.toggle(channel);
    if (isSaved) this.scheduleFavoriteEpgPrefetch();
    return isSaved;
  }

  /** Only beside the channels themselves, which tell whose ids the backend answers. */
  async loadRecentChannels() {
    // It answers for the active playlist. At the start that may turn out to be another one.
    const isActive = this.parts.playlists.activePlaylist?.id === this.activePlaylistId;
    if (isActive && this.channels.length > 0) await this.#recents.load();
  }
  /** The player calls it when a channel starts. */
  recordRecentChannel({ streamId }: Pick<LiveChannel, 'streamId'>) {
    this.#recents.record(streamId);
  }
  /** Of all viewers of this device. */
  clearRecentChannels() {
    return this.#recents.clear();
  }

  /** Of the channels in view. Calls of the same moment become one; resolves when their programmes are there. */
  requestEpg(streamIds: Iterable<number>) {
    return this.#guide.requestEpg(streamIds);
  }
  /** What ran on these channels in the last day, where they can send it again, joins their programmes. */
  requestPastProgrammes(streamIds: Iterable<number>) {
    return this.#guide.requestPast(streamIds);
  }
  /** Nothing has to be asked for this channel now: its programmes are known, or it has none. */
  isEpgSettled(streamId: number) {
    return this.#guide.isEpgSettled(streamId);
  }
  /** For rows: there is nothing to wait for, also while a channel without programmes is asked about once more. */
  isGuideShown(streamId: number) {
    return this.#guide.isEpgSettled(streamId) || this.#guide.isWithoutGuide(streamId);
  }
  /** Is there a programme of any channel? */
  get hasGuideData() {
    return this.#guide.hasProgrammes;
  }
  get isGuideLoading() {
    return this.#guide.isLoading;
  }
  programmesForChannel(streamId: number) {
    return this.#guide.programmesForChannel(streamId);
  }
  currentProgrammeFor(streamId: number) {
    return this.#guide.currentProgrammeFor(streamId);
  }
  nextProgrammeFor(streamId: number) {
    return this.#guide.nextProgrammeFor(streamId);
  }
  /** The viewer wants the guide anew. */
  resetEpgState() {
    this.#guide.resetEpgState();
    this.markChanged();
  }
  /** Programmes of the last day that can be watched from their start, from the provider or the backend. */
  fetchCatchupProgrammes(streamId: number) {
    return this.#parts.guideService.fetchCatchupProgrammes(streamId);
  }
  /** The same for a menu, whichever of the channel's streams keeps them. Null when nobody could tell. */
  buildCatchupList(streamId: number) {
    return this.#replays.listFor(streamId);
  }
  /** How a past programme of the guide is asked for. */
  findReplay(streamId: number, programme: Programme) {
    return this.#replays.find(streamId, programme);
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

  scheduleFavoriteEpgPrefetch() {
    void this.loadRecentChannels();
    if (this.channels.length > 0) this.#prefetch.scheduleFavorites();
  }

  /** When somebody else may be watching. */
  followViewer() {
    this.#favorites.followViewer();
    this.#recents.followScope();
  }

  /** Nothing stays on the device of a user who left it. */
  async forgetUser() {
    const { preferences } = this.#parts;
    const keys = preferences.keys().filter((key) => key.startsWith(LAST_CATEGORY));
    await Promise.all([this.clearRecentChannels(), ...keys.map((key) => preferences.remove(key))]);
  }

  markChanged() {
    this.notifyListeners();
  }

  protected override notifyListeners() {
    this.#changeCounter++;
    super.notifyListeners();
  }

  protected override reset() {
    this.#favorites.followViewer();
    this.#recents.reset();
    this.#prefetch.reset();
    this.#guide.servePlaylist(this.activePlaylistId);
    void this.parts.hiddenCategories.loadHiddenCategories();
    super.reset();
  }

  protected override idsOf({ streamId }: LiveChannel) {
    return [streamId];
  }

  /** Also after a reset, which leaves no channels. */
  protected override onItemsChanged() {
    const { channels } = this;
    if (channels.length === 0) {
      this.#selectedCategoryId = null;
      this.#byFavoriteKey = ChannelIndex.ofCategories([]);
    }
    void this.#indexFavorites(channels);
  }

  protected override onLoadEnded() {
    this.#prefetch.channelsLoaded();
    this.scheduleFavoriteEpgPrefetch();
  }

  override dispose() {
    this.#prefetch.reset();
    this.#guide.dispose();
    super.dispose();
  }

  async #indexFavorites(channels: readonly LiveChannel[]) {
    const index = await ChannelIndex.ofFavoriteKeys(channels);
    if (this.channels !== channels || this.isDisposed) return;
    this.#byFavoriteKey = index;
    this.#dropView('favorites');
  }

  #channelsIn(categoryIds: readonly string[]): readonly LiveChannel[] {
    return this.kept(`in ${categoryIds}`, () => {
      const byCategory = this.kept('byCategory', () => ChannelIndex.ofCategories(this.channels));
      const channels = byCategory.find(categoryIds);
      return this.hiddenCategoryCount() === 0
        ? channels
        : channels.filter((channel) => !this.isHidden(channel));
    });
  }

  #dropView(name: 'favorites' | 'recents') {
    this.dropViews(name);
    this.notifyListeners();
  }

  #lastCategoryId() {
    const key = this.#lastCategoryKey();
    return (key && this.#parts.preferences.getText(key)) || null;
  }

  #lastCategoryKey() {
    const scope = this.#scope();
    return scope && LAST_CATEGORY + scope;
  }

  /** Who watches which playlist. */
  #scope() {
    const { profileId, userId } = this.#parts.viewer();
    const playlistId = this.activePlaylistId;
    const viewerId = profileId ?? userId;
    return playlistId && viewerId && `${playlistId}_${viewerId}`;
  }
}
