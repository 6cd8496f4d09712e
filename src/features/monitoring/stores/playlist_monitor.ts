import { isObject } from '#core/read_values.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { ttlFor } from '#core/storage/cache_type.ts';
import { storedInCache } from '#core/storage/stored_in_cache.ts';
import { isInValidation, type PlaylistService, type PlaylistStore } from '#features/playlists';
import {
  type DetailedPlaylist,
  monitoringDetailsFromJson,
  monitoringDetailsToJson,
  withStatus,
} from '../records/detailed_playlist.ts';
import { readOrNull } from '../records/readers.ts';
import type { ContentSpeedReporter } from '../services/content_speed_reporter.ts';
import { DEFAULT_PERIOD_DAYS, type MonitoringService } from '../services/monitoring_service.ts';
import { PeriodResource } from './period_resource.ts';

export interface PlaylistMonitorParts {
  service: MonitoringService;
  reporter: Pick<ContentSpeedReporter, 'loadContentSpeed'>;
  playlistService: Pick<PlaylistService, 'quickCheck' | 'getValidationStatus'>;
  playlists: Pick<PlaylistStore, 'applyPlaylistStatus' | 'loadPlaylists'>;
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached'>;
  /**
   * When this device last read a new list of the playlist; 0 if it has none. Older counts are out of date.
   */
  listsReadAt: (playlistId: string) => Promise<number>;
  /** The causes of outages are texts of the backend. */
  language: () => string;
}

const VALIDATION_POLL_MS = 5000;
const VALIDATION_POLLS = 60;
interface DetailsScope {
  readonly id: string;
  readonly language: string;
}
const CHECK_STATUSES = ['online', 'offline', 'warning'] as const;

/**
 * The monitoring data of one playlist. All blocks and pages that show the playlist share it and its requests.
 */
export class PlaylistMonitor {
  readonly details: Resource<DetailedPlaylist, DetailsScope>;
  readonly analytics;
  readonly contentSpeed;
  readonly uptime;
  /** Has no value until the viewer chooses a period; the details contain the default period's statistics. */
  readonly outages;
  #openScreens = 0;
  #validationTimer: ReturnType<typeof setTimeout> | undefined;
  #isDisposed = false;
  #countedAt = 0;

  constructor(
    readonly playlistId: string,
    private readonly parts: PlaylistMonitorParts,
  ) {
    const { service, reporter, cache, language } = parts;
    const shared = { scope: () => playlistId, maxAgeMs: ttlFor('monitoring') };
    const stored = storedInCache<DetailedPlaylist, DetailsScope>(cache, 'monitoring', {
      id: ({ id }) => id,
      read: (json) => readOrNull(monitoringDetailsFromJson, json),
      write: monitoringDetailsToJson,
    });
    this.details = new Resource({
      scope: () => ({ id: playlistId, language: language() }),
      maxAgeMs: shared.maxAgeMs,
      askAgain: {},
      fetch: async ({ id }, signal) => {
        const details = await service.fetchDetailedMonitoring(id, signal);
        this.#countedAt = Date.now();
        return details;
      },
      stored: {
        read: async (scope) => {
          const copy = await stored.read(scope);
          if (!copy) return null;
          const isOld = !isWhole(copy.value) || (await parts.listsReadAt(scope.id)) > Date.now() - copy.ageMs;
          return isOld ? { ...copy, ageMs: Number.POSITIVE_INFINITY } : copy;
        },
        write: async (scope, details) => isWorthStoring(details) && stored.write(scope, details),
      },
    });
    let hadFailed = false;
    this.details.subscribe(() => {
      const { kind } = this.details.state;
      // After a failure the details come by a retry of their own, which does not load the rest.
      if (hadFailed && kind === 'ready') this.#loadSideData();
      hadFailed = kind === 'failed';
    });
    this.analytics = new Resource({
      ...shared,
      fetch: (id, signal) => service.fetchLibraryAnalytics(id, signal),
    });
    this.contentSpeed = new Resource({
      ...shared,
      fetch: (id, signal) => reporter.loadContentSpeed(id, signal),
    });
    this.uptime = new PeriodResource(playlistId, (days, signal) =>
      service.fetchUptimeHistory(playlistId, days, signal),
    );
    this.outages = new PeriodResource(playlistId, (days, signal) =>
      service.fetchAvailabilityStats(playlistId, days, signal),
    );
  }

  /** Loads what a screen shows. Returns the function to call when that screen is hidden. */
  open() {
    if (this.#openScreens++ === 0) void this.#loadDetails();
    const stopWatching = this.details.watch();
    return () => {
      stopWatching();
      if (--this.#openScreens === 0) this.#stopValidationWatch();
    };
  }

  /**
   * Fetches everything again and returns to the default period. Resolves to whether the details were loaded.
   */
  async reload() {
    await this.details.refresh();
    const { state } = this.details;
    if (state.kind !== 'ready' || state.failure) return false;
    this.analytics.invalidate();
    this.#loadSideData();
    return true;
  }

  /**
   * How many channels, films and series the backend has counted so far. Only a screen needs
   * it to read them once more.
   */
  async countTitles() {
    await this.details.refresh();
    const details = this.details.value;
    return details ? details.channelCount + details.movieCount + details.seriesCount : 0;
  }

  /** Fetches the causes of outages in the new language. A hidden screen does so when it opens. */
  async reloadForLanguage() {
    if (this.#openScreens > 0) await this.reload();
  }

  /** Has the backend check the provider first. */
  async forceRefresh() {
    await this.parts.service.forceMonitoringRefresh(this.playlistId);
    return this.reload();
  }

  dispose() {
    this.#isDisposed = true;
    this.#stopValidationWatch();
    for (const resource of [this.details, this.analytics, this.contentSpeed, this.uptime, this.outages])
      resource.dispose();
  }

  async #loadDetails() {
    const known = this.details.value;
    const isOld = known && (await this.parts.listsReadAt(this.playlistId)) > this.#countedAt;
    if (known && (isOld || isInValidation(known) || !isWhole(known))) this.details.invalidate();
    if (isOld) this.analytics.invalidate();
    await this.details.load();
    const details = this.details.value;
    if (!details) return;
    this.#loadSideData();
    if (!isInValidation(details)) await this.#quickStatusRefresh();
  }

  #loadSideData() {
    const details = this.details.value;
    if (!details || this.#isDisposed) return;
    if (isInValidation(details)) return this.#startValidationWatch();
    this.#stopValidationWatch();
    this.outages.clear();
    void this.uptime.choose(DEFAULT_PERIOD_DAYS);
    void this.analytics.load();
  }

  async #quickStatusRefresh() {
    const result = await this.parts.playlistService.quickCheck(this.playlistId).catch(ignoreExpectedFailure);
    if (!isObject(result) || this.#isDisposed) return;
    this.parts.playlists.applyPlaylistStatus(this.playlistId, result);
    const status = CHECK_STATUSES.find((word) => word === String(result.status).toLowerCase());
    if (!status || status === this.details.value?.status) return;
    // An outage has begun or ended, so the statistics are outdated too. The status is applied
    // to their response as well.
    const reloaded = this.reload();
    this.details.update((details) => withStatus(details, status));
    await reloaded;
  }

  #startValidationWatch() {
    if (this.#validationTimer === undefined && this.#openScreens > 0)
      this.#planValidationPoll(VALIDATION_POLLS);
  }

  #planValidationPoll(pollsLeft: number) {
    const { playlistService, playlists } = this.parts;
    const timer = setTimeout(async () => {
      const result = await playlistService.getValidationStatus(this.playlistId);
      if (timer !== this.#validationTimer) return;
      // The reload ends this watch, but only if it brings a finished record.
      if (result.success && result.data.isComplete)
        await Promise.all([playlists.loadPlaylists({ force: true }), this.reload()]);
      if (timer !== this.#validationTimer) return;
      if (pollsLeft > 1) this.#planValidationPoll(pollsLeft - 1);
      else this.#stopValidationWatch();
    }, VALIDATION_POLL_MS);
    this.#validationTimer = timer;
  }

  #stopValidationWatch() {
    clearTimeout(this.#validationTimer);
    this.#validationTimer = undefined;
  }
}

/** What could not be loaded or measured is unknown, and asked for again whenever the page opens. */
const isWhole = ({ ranking, downtimes, activeDevices, serverInfo, ...details }: DetailedPlaylist) =>
  [ranking, downtimes, activeDevices, serverInfo, details.health, details.availabilityStats].every(
    (block) => block !== null,
  ) && (details.networkMetrics?.pingMs ?? null) !== null;

/** The next start needs no copy of a record that is still being validated or lacks its health. */
const isWorthStoring = (details: DetailedPlaylist) =>
  !isInValidation(details) && details.health !== null && details.availabilityStats !== null;
