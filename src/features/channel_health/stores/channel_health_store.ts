/*
 * Holds what the channel-health screens show for the open playlist, and runs the requests behind
 * it. `openChannelHealth` comes first, since scans and searches do nothing without a playlist. New
 * scan and search states go out through `#showScan` and `#showSearch`, which notify listeners.
 * Scans and searches have separate `Latest` guards, so a late answer can't overwrite newer state
 * and a search doesn't disturb a running scan. Finished category scans and probes are also folded
 * into the data already on screen.
 */
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey } from '#core/storage/cache_type.ts';
import type { Failure } from '#platform/contract.ts';
import type { ChannelHealthService } from '../services/channel_health_service.ts';
import {
  type ChannelCategoryOverview,
  type ChannelHealthResult,
  type ChannelScanResult,
  type ChannelSearchHit,
  type HealthHistory,
  withProbe,
} from '../services/records.ts';
import { orderedBy } from './ordered_by.ts';
import { PinnedChannelsStore } from './pinned_channels_store.ts';

/** 'full' fetches what the backend has stored for the whole playlist. */
export type ScanTarget =
  { readonly kind: 'sample' | 'full' } | { readonly kind: 'category'; readonly name: string };
/**
 * 'idle' also follows a scan that found no channel, so that case looks like no scan at all.
 */
export type ScanState =
  | { readonly kind: 'idle' }
  | { readonly kind: 'scanning'; readonly target: ScanTarget }
  | { readonly kind: 'done'; readonly target: ScanTarget; readonly result: ChannelScanResult }
  | { readonly kind: 'failed'; readonly failure: Failure };
export interface ChannelSearch {
  readonly query: string;
  /** Null while the request runs. */
  readonly hits: readonly ChannelSearchHit[] | null;
  /**
   * A failed search has an empty `hits` as well, so check this before reporting that nothing
   * matched.
   */
  readonly failure?: Failure;
}

const IDLE = { kind: 'idle' } as const;

/**
 * All channel-health state of one playlist. Opening another one empties it and drops every running request.
 */
export class ChannelHealthStore extends ChangeNotifier {
  readonly overview: Resource<ChannelCategoryOverview>;
  readonly history: Resource<HealthHistory>;
  readonly pins: PinnedChannelsStore;
  #playlistId: string | null = null;
  #scan: ScanState = IDLE;
  #search: ChannelSearch | null = null;
  readonly #scans = new Latest();
  readonly #searches = new Latest();

  constructor(
    private readonly service: ChannelHealthService,
    private readonly cache: Pick<CacheManager, 'getCached' | 'setCached'>,
  ) {
    super();
    // Reads the id at the time of the call, so the resources follow the open playlist without
    // being built again.
    const scope = () => this.#playlistId;
    this.overview = new Resource({ scope, fetch: (id) => this.#fetchOverview(id) });
    this.history = new Resource({ scope, fetch: (id) => service.fetchHealthHistory(id), maxAgeMs: 0 });
    this.pins = new PinnedChannelsStore(service, cache, scope);
  }

  get playlistId() {
    return this.#playlistId;
  }
  get scan() {
    return this.#scan;
  }
  get currentSearch() {
    return this.#search;
  }

  openChannelHealth(playlistId: string) {
    // Opening the same playlist again keeps its scan and search and only loads the data. On a
    // change the reset must come first, because it sets the id to null.
    if (playlistId !== this.#playlistId) {
      this.resetAll();
      this.#playlistId = playlistId;
      this.notifyListeners();
    }
    return Promise.all([this.overview.load(), this.history.refresh(), this.pins.list.refresh()]);
  }

  refresh() {
    // Only a failure is cleared; results on screen and a running scan stay.
    if (this.#scan.kind === 'failed') this.#showScan(IDLE);
    return Promise.all([this.overview.refresh(), this.history.refresh(), this.pins.list.refresh()]);
  }

  /**
   * Resolves with the result to announce; with nothing when the scan failed, was dropped or found no channel.
   */
  async runScan(target: ScanTarget, { force = false } = {}) {
    const id = this.#playlistId;
    // A second scan is declined and not queued while one runs.
    if (!id || this.#scan.kind === 'scanning') return undefined;
    const request = this.#scans.next();
    this.#showScan({ kind: 'scanning', target });
    // Both outcomes become a state, so a failed request shows up as 'failed' and doesn't reject
    // the promise the caller holds.
    const next = await this.#fetchScan(id, target, force).then(
      (result): ScanState => (result.total > 0 ? { kind: 'done', target, result } : IDLE),
      (error): ScanState => ({ kind: 'failed', failure: toFailure(error) }),
    );
    // `resetAll` cancels the request when the playlist changes. Without this check the old
    // playlist's result would appear under the new one.
    if (!request.isCurrent) return undefined;
    this.#showScan(next);
    if (next.kind !== 'done') return undefined;
    // A new scan changes the overall figures, and a sample also those of every category.
    if (!next.result.fromCache) void Promise.all([this.overview.refresh(), this.history.refresh()]);
    return next.result;
  }

  /** Returns from the results to the hub, unless a scan is running. */
  resetScanView() {
    if (this.#scan.kind === 'scanning') return;
    this.clearSearch();
    this.#showScan(IDLE);
  }

  async search(query: string) {
    const id = this.#playlistId;
    if (!id) return;
    // Unlike a scan, a new search replaces the running one, and the answer to the earlier query is
    // ignored when it arrives.
    const request = this.#searches.next();
    this.#showSearch({ query, hits: null });
    const next = await this.service.searchChannels(id, query).then(
      (hits): ChannelSearch => ({ query, hits }),
      (error): ChannelSearch => ({ query, hits: [], failure: toFailure(error) }),
    );
    if (request.isCurrent) this.#showSearch(next);
  }

  clearSearch() {
    // Cancels first, as the answer to a running request would otherwise bring the search back.
    this.#searches.cancel();
    this.#showSearch(null);
  }

  /**
   * The new order shows at once and is saved in the background; `#fetchOverview` applies it again
   * on later loads.
   */
  reorderCategories(names: readonly string[]) {
    if (!this.#playlistId) return;
    this.overview.update((overview) => withCategoryOrder(overview, names));
    void this.cache
      .setCached(cacheKey('categoriesOrder', this.#playlistId), names, 'categoriesOrder')
      .catch(ignoreExpectedFailure);
  }

  /**
   * Probes one channel and folds the outcome into every list that shows it, unless
   * `signal` has aborted by then.
   */
  async deepProbe(playlistId: string, index: number, signal: AbortSignal) {
    const probe = await this.service.deepProbeChannel(playlistId, index);
    // The caller still gets its probe, but the lists are left alone: an index has a meaning only
    // within its own playlist.
    if (signal.aborted || playlistId !== this.#playlistId) return probe;
    if (this.#scan.kind === 'done')
      this.#showScan({ ...this.#scan, result: mergeProbeResult(this.#scan.result, index, probe) });
    if (this.#search?.hits)
      this.#showSearch({
        ...this.#search,
        hits: this.#search.hits.map((hit) => (hit.index === index ? withProbe(hit, probe) : hit)),
      });
    this.pins.refreshPinnedFromProbe(index, probe);
    return probe;
  }

  /**
   * `clearSearch` comes last because it notifies the listeners, who then find the scan emptied
   * too. `#scan` is set directly here and sends no notice of its own.
   */
  resetAll() {
    this.#playlistId = null;
    this.#scans.cancel();
    this.#scan = IDLE;
    for (const resource of [this.overview, this.history, this.pins.list]) resource.reset();
    this.clearSearch();
  }

  override dispose() {
    this.resetAll();
    super.dispose();
  }

  /**
   * Puts the saved order over the backend's list on every fetch. Anything but an array from the
   * cache leaves the backend's order.
   */
  async #fetchOverview(playlistId: string) {
    const overview = await this.service.fetchCategories(playlistId);
    const order = await this.cache
      .getCached(cacheKey('categoriesOrder', playlistId))
      .catch(ignoreExpectedFailure);
    return Array.isArray(order) ? withCategoryOrder(overview, order) : overview;
  }

  /**
   * `force` has no effect on a full scan, which only reads stored results.
   */
  #fetchScan(playlistId: string, target: ScanTarget, force: boolean) {
    if (target.kind === 'category') return this.service.fetchCategoryScan(playlistId, target.name, force);
    return target.kind === 'full'
      ? this.service.fetchFullScan(playlistId)
      : this.service.fetchSampleScan(playlistId, force);
  }

  /**
   * The state is set before listeners hear of it. A probe merged into a category scan passes
   * through here as well, so the corrected counts also reach that category in the overview.
   */
  #showScan(scan: ScanState) {
    this.#scan = scan;
    if (scan.kind === 'done' && scan.target.kind === 'category')
      this.#markCategoryScanned(scan.target.name, scan.result);
    this.notifyListeners();
  }

  /**
   * Finds the category by the name it was scanned under, not the shown one. `unknown` is left out
   * because a category record has no such count.
   */
  #markCategoryScanned(name: string, { up, slow, down }: ChannelScanResult) {
    this.overview.update((overview) => ({
      ...overview,
      categories: overview.categories.map((category) =>
        category.name === name ? { ...category, scanned: true, up, slow, down } : category,
      ),
    }));
  }

  #showSearch(search: ChannelSearch | null) {
    this.#search = search;
    this.notifyListeners();
  }
}

const withCategoryOrder = (overview: ChannelCategoryOverview, names: readonly unknown[]) => ({
  ...overview,
  categories: orderedBy(overview.categories, ({ name }): unknown => name, names),
});

/**
 * Replaces the probed channel and moves it from one count to the other: with 10 up and 3 down, a
 * channel going from down to up gives 11 and 2. The total stays, as the channel only changes
 * sides. A scan that doesn't contain the index comes back as it is. Only the first result with
 * that index is replaced, which matches the shift by one. The counts come from the backend and not
 * from the list, so the lower one is kept from falling below 0.
 */
function mergeProbeResult(
  scan: ChannelScanResult,
  index: number,
  probe: ChannelHealthResult,
): ChannelScanResult {
  const old = scan.results.find((result) => result.index === index);
  if (!old) return scan;
  const merged = {
    ...scan,
    results: scan.results.map((result) => (result === old ? withProbe(old, probe) : result)),
  };
  if (old.status === probe.status) return merged;
  return {
    ...merged,
    [old.status]: Math.max(0, scan[old.status] - 1),
    [probe.status]: scan[probe.status] + 1,
  };
}
