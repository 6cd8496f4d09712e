import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { OptimisticResource, type PendingChange } from '#core/optimistic_resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey } from '#core/storage/cache_type.ts';
import { Turns } from '#core/turns.ts';
import type { LoadOptions } from '#features/catalogue';
import { type ExpectedTitle, isExpectedTitle } from '../services/expected_title.ts';
import { readRows } from '../services/read_fields.ts';
import type { Viewer } from '../services/viewer.ts';
import type { WatchNextBridge } from '../services/watch_next_bridge.ts';
import {
  progressKey,
  type QueuedEpisode,
  readProgressItem,
  type WatchProgressItem,
  writeProgressItem,
} from '../services/watch_progress_item.ts';
import type { WatchProgressService } from '../services/watch_progress_service.ts';
import {
  EMPTY_PROGRESS,
  mergeResponse,
  type ProgressList,
  unfinishedTitles,
  withItems,
  withoutItem,
  withTile,
} from './progress_list.ts';

export interface WatchProgressProviderOptions {
  service: WatchProgressService;
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached' | 'deleteCached'>;
  watchNext: WatchNextBridge;
  viewer: () => Viewer | null;
}

/** A save that the backend has not confirmed. Until then its entry wins over the backend's list. */
interface PendingSave {
  readonly item: WatchProgressItem;
  readonly playlistId: string | null;
  readonly change: PendingChange<ProgressList>;
  retries: number;
  timer?: ReturnType<typeof setTimeout>;
}

const SHORTEST_POSITION_MS = 30_000;
const RETRY_AFTER_MS = [5000, 15_000, 45_000];
/** An older cached list is shown only when the backend cannot be reached. */
const RECENT_COPY_MS = 24 * 3_600_000;

/** How far the profile got in films and episodes. No operation rejects. */
export class WatchProgressProvider extends ChangeNotifier {
  readonly #options: WatchProgressProviderOptions;
  readonly #list: OptimisticResource<ProgressList, Viewer>;
  readonly #saves = new Map<string, PendingSave>();
  /** Keeps the requests for one entry in order, so that an older save cannot overtake a newer one or a removal. */
  readonly #turns = new Turns();
  readonly #resets = new Latest();
  #sinceReset = this.#resets.next();
  #oldCopy = EMPTY_PROGRESS;
  #lastNetworkLoad: number | null = null;
  #unfinished = { of: EMPTY_PROGRESS.items, items: EMPTY_PROGRESS.items };

  constructor(options: WatchProgressProviderOptions) {
    super();
    this.#options = options;
    this.#list = new OptimisticResource({
      scope: options.viewer,
      fetch: async (_, signal) => {
        const response = await options.service.getContinueWatchingItems(signal);
        return mergeResponse(this.#list.value ?? EMPTY_PROGRESS, response);
      },
      maxAgeMs: 0,
      stored: {
        read: (viewer) => this.#readCopy(viewer, RECENT_COPY_MS),
        write: (viewer, list) => this.#writeCopy(viewer, list),
      },
      placeholder: () => this.#oldCopy,
    });
    this.#list.subscribe(() => this.notifyListeners());
  }

  /** Every known entry, finished ones too, newest first. */
  get items() {
    return this.#list.shown.items;
  }

  get caughtUp() {
    return this.#list.shown.caughtUp;
  }

  /** True once the backend or a recent cached copy has filled the list. */
  get loaded() {
    return this.#list.state.kind === 'ready';
  }

  get continueWatchingItems() {
    const { items } = this;
    if (this.#unfinished.of !== items) this.#unfinished = { of: items, items: unfinishedTitles(items) };
    return this.#unfinished.items;
  }

  /** When the backend's list last arrived, in milliseconds since 1970. */
  get lastNetworkLoad() {
    return this.#lastNetworkLoad;
  }

  /** Shows the cached copy first. By default it does nothing once the list is loaded. */
  async loadContinueWatching({ mode = 'cacheFirstOrFetch', force = false }: LoadOptions = {}) {
    const isForced = force || mode === 'forceFresh';
    if (this.loaded && !isForced && mode === 'cacheFirstOrFetch') return;
    const sinceReset = this.#sinceReset;
    await (isForced ? this.#list.refresh() : this.#list.load());
    if (!sinceReset.isCurrent) return;
    const { state } = this.#list;
    if (state.kind === 'failed') await this.#showOldCopy();
    if (state.kind !== 'ready' || state.failure) return;
    this.#lastNetworkLoad = Date.now();
    void this.#options.watchNext.syncWatchNext(this.items);
  }

  async reloadIfStale({ minIntervalMs = 60_000 } = {}) {
    if (this.#lastNetworkLoad === null || Date.now() - this.#lastNetworkLoad >= minIntervalMs)
      await this.loadContinueWatching({ force: true });
  }

  /** Adds every episode of the series that the profile has started or seen. */
  async loadSeriesProgress(seriesId: number, tmdbId?: number | null) {
    const sinceReset = this.#sinceReset;
    const [episodes] = await Promise.all([
      this.#options.service.getSeriesProgress(seriesId, tmdbId).catch(ignoreExpectedFailure),
      this.loadContinueWatching(),
    ]);
    if (!episodes?.length || !sinceReset.isCurrent) return;
    this.#list.update((list) => {
      // A save may have been confirmed while the response was on its way.
      const known = new Map(list.items.map((item) => [progressKey(item), item.updatedAt]));
      const newer = episodes.filter((item) => item.updatedAt > (known.get(progressKey(item)) ?? 0));
      const added = newer.map(progressKey).filter((key) => !known.has(key));
      return { ...withItems(list, newer), unlisted: new Set([...list.unlisted, ...added]) };
    });
  }

  /** Finds the entry by stream id unless it belongs to another title, and otherwise by TMDB id. */
  findProgress(streamId: number, mediaType: WatchProgressItem['mediaType'], expected: ExpectedTitle = {}) {
    const { items } = this;
    return (
      items.find(
        (item) =>
          item.streamId === streamId && item.mediaType === mediaType && isExpectedTitle(item, expected),
      ) ??
      (expected.tmdbId
        ? items.find((item) => item.tmdbId === expected.tmdbId && item.mediaType === mediaType)
        : undefined) ??
      null
    );
  }

  /** Resolves after the first attempt; a failed save is retried in the background. Ignores the first 30 seconds. */
  async saveProgress(
    progress: Omit<WatchProgressItem, 'updatedAt'>,
    playlistId: string | null,
    upcomingEpisodes?: readonly QueuedEpisode[] | null,
  ) {
    if (progress.positionMs < SHORTEST_POSITION_MS || !this.#options.viewer()) return;
    const item = { ...progress, updatedAt: Date.now() };
    const change = this.#list.begin((list) => withItems(list, [item]));
    const save = { item, playlistId, change, retries: 0 };
    this.#dropSave(progressKey(item));
    this.#saves.set(progressKey(item), save);
    void this.#options.watchNext.publishWatchNext(item);
    await this.#send(save, upcomingEpisodes);
  }

  /** For a title of another playlist. Its stream id means something else here, so the list is left alone. */
  async saveProgressElsewhere(
    progress: Omit<WatchProgressItem, 'updatedAt'>,
    playlistId: string | null,
    upcomingEpisodes?: readonly QueuedEpisode[] | null,
  ) {
    const item = { ...progress, updatedAt: Date.now() };
    const send = () => this.#options.service.saveProgress(item, playlistId, upcomingEpisodes);
    // The player reports again within seconds, which makes up for a failure.
    await this.#turns.take(`${playlistId} ${progressKey(item)}`, send).catch(ignoreExpectedFailure);
  }

  /** Resolves to false, with the entry back in place, if the backend refuses. */
  async removeItem(streamId: number, mediaType: WatchProgressItem['mediaType']) {
    const { service, watchNext } = this.#options;
    const key = progressKey({ streamId, mediaType });
    const item = this.items.find((each) => progressKey(each) === key);
    if (!item) return true;
    const removal = this.#list.begin((list) => withoutItem(list, key));
    // Its change stays open until the removal is confirmed, so that a refusal brings the entry back.
    const save = this.#saves.get(key);
    this.#saves.delete(key);
    clearTimeout(save?.timer);
    const isRemoved = await this.#turns.take(
      key,
      async () =>
        removal.isOpen &&
        (await service.removeProgress(streamId, mediaType).then(() => true, ignoreExpectedFailure)),
    );
    if (!isRemoved || !removal.isOpen) {
      if (save?.change.isOpen) this.#restoreSave(save);
      removal.revert();
      return false;
    }
    save?.change.revert();
    removal.confirm();
    void watchNext.removeWatchNext(item);
    return true;
  }

  removeCaughtUpTile(eventId: string) {
    return this.#list.edit(
      eventId,
      (list) => ({ ...list, caughtUp: list.caughtUp.filter((tile) => tile.eventId !== eventId) }),
      () => this.#options.service.removeCaughtUpTile(eventId),
    );
  }

  /** Resolves to false, with nothing changed, if the backend refuses. */
  async clearHistory() {
    const sinceReset = this.#sinceReset;
    const viewer = this.#options.viewer();
    if (!(await this.#options.service.clearHistory().then(() => true, ignoreExpectedFailure))) return false;
    if (sinceReset.isCurrent) this.resetWatchProgress();
    await this.forgetCachedCopy(viewer);
    void this.loadContinueWatching();
    return true;
  }

  resetWatchProgress() {
    this.#sinceReset = this.#resets.next();
    this.#oldCopy = EMPTY_PROGRESS;
    this.#lastNetworkLoad = null;
    for (const key of [...this.#saves.keys()]) this.#dropSave(key);
    this.#list.reset();
    void this.#options.watchNext.reconcileWatchNext([]);
  }

  async forgetCachedCopy(viewer = this.#options.viewer()) {
    if (viewer?.profileId)
      await this.#options.cache
        .deleteCached(cacheKey('watchProgress', viewer.profileId))
        .catch(ignoreExpectedFailure);
  }

  override dispose() {
    this.#resets.cancel();
    for (const { timer } of this.#saves.values()) clearTimeout(timer);
    this.#list.dispose();
    super.dispose();
  }

  #send(save: PendingSave, upcomingEpisodes?: readonly QueuedEpisode[] | null) {
    const { service, watchNext } = this.#options;
    const { item, playlistId, change } = save;
    const key = progressKey(item);
    const sinceReset = this.#sinceReset;
    const isWanted = () => this.#saves.get(key) === save && change.isOpen;
    return this.#turns.take(key, async () => {
      if (!isWanted()) return;
      const result = await service
        .saveProgress(item, playlistId, upcomingEpisodes)
        .catch(ignoreExpectedFailure);
      if (!result) return isWanted() ? this.#scheduleSaveRetry(save) : undefined;
      if (isWanted()) {
        this.#saves.delete(key);
        change.confirm();
      }
      // The backend inserts the next episode only once, so it counts even if a newer save has replaced this one.
      if (!sinceReset.isCurrent) return;
      const { nextEpisodeInserted: next, caughtUpInserted: tile } = result;
      if (tile) this.#list.begin((list) => withTile(list, tile)).confirm();
      if (next) {
        this.#list.begin((list) => withItems(list, [next])).confirm();
        void watchNext.publishWatchNext(next);
      }
    });
  }

  #scheduleSaveRetry(save: PendingSave) {
    const delayMs = RETRY_AFTER_MS[save.retries++];
    if (delayMs !== undefined) save.timer = setTimeout(() => void this.#send(save), delayMs);
  }

  #restoreSave(save: PendingSave) {
    const key = progressKey(save.item);
    if (this.#saves.has(key)) return save.change.revert();
    this.#saves.set(key, save);
    this.#scheduleSaveRetry(save);
  }

  #dropSave(key: string) {
    const save = this.#saves.get(key);
    this.#saves.delete(key);
    clearTimeout(save?.timer);
    save?.change.revert();
  }

  async #showOldCopy() {
    const sinceReset = this.#sinceReset;
    const viewer = this.#options.viewer();
    const copy =
      viewer && (await this.#readCopy(viewer, Number.POSITIVE_INFINITY).catch(ignoreExpectedFailure));
    if (!copy || !sinceReset.isCurrent) return;
    this.#oldCopy = copy.value;
    this.notifyListeners();
  }

  async #readCopy({ profileId }: Viewer, maxAgeMs: number) {
    const entry =
      profileId && (await this.#options.cache.readCachedWithAge(cacheKey('watchProgress', profileId)));
    if (!entry || entry.ageMs >= maxAgeMs) return null;
    const items = readRows(entry.data, readProgressItem);
    return items.length > 0 ? { value: withItems(EMPTY_PROGRESS, items), ageMs: entry.ageMs } : null;
  }

  async #writeCopy({ profileId }: Viewer, { items, unlisted }: ProgressList) {
    if (!profileId) return;
    const rows = items.filter((item) => !unlisted.has(progressKey(item))).map(writeProgressItem);
    await this.#options.cache.setCached(cacheKey('watchProgress', profileId), rows, 'watchProgress');
  }
}
