import type { BackendClient, GetPath, MembersAt, PathFor } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readData } from '#core/net/response_envelope.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';
import {
  type ContentSpeedInfo,
  readContentSpeedCandidate,
  readContentSpeedInfo,
} from '../records/content_speed.ts';
import { type DetailedPlaylist, readPlaylistWithoutLogin } from '../records/detailed_playlist.ts';
import {
  readAvailabilityStats,
  readDowntimeRecord,
  readPlaylistHealth,
  readRankingInfo,
  readUptimeHistory,
} from '../records/health.ts';
import { readLibraryAnalytics } from '../records/library_analytics.ts';
import { list, object, type Reader } from '../records/readers.ts';
import { readActiveDevice, readNetworkMetrics, readServerInfo } from '../records/server.ts';

export const DEFAULT_PERIOD_DAYS = 7;
const TIMEOUTS_MS = {
  block: 15_000,
  uptime: 10_000,
  library: 45_000,
  force: 45_000,
  storedSpeed: 10_000,
  candidates: 30_000,
  submission: 60_000,
  speed: 120_000,
};

const ANALYTICS = '/playlists/:id/library-analytics';
const CANDIDATES = '/playlists/:id/content-speed/candidates';
const SPEED = '/playlists/:id/content-speed';

export interface ContentSpeedEntry {
  tmdbId: number;
  name: string;
  /** When the film arrived in the catalogue, in seconds since 1970. */
  added: number;
}

/** The backend's monitoring calls. They reject with a `Failure`, and never substitute an empty record. */
export class MonitoringService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post'>) {}

  /** Rejects only when the playlist itself cannot be fetched. Any other block that fails is null. */
  async fetchDetailedMonitoring(playlistId: string, signal?: AbortSignal): Promise<DetailedPlaylist> {
    const id = playlistId;
    const block = <Template extends GetPath, Value>(path: PathFor<Template>, read: Reader<Value>) =>
      this.#get(path, read, 'block', signal).catch(orNull);
    const [
      playlist,
      ranking,
      downtimes,
      activeDevices,
      networkMetrics,
      serverInfo,
      health,
      availabilityStats,
    ] = await Promise.all([
      this.#get(pathTo('/playlists/:id', { id }), readPlaylistWithoutLogin, 'block', signal),
      block(pathTo('/playlists/:id/ranking', { id }), readRankingInfo),
      block(pathTo('/playlists/:id/downtime-history', { id }), list(readDowntimeRecord)),
      block('/me/subscription/devices', readDevices),
      block(pathTo('/playlists/:id/network-metrics', { id }), readNetworkMetrics),
      block(pathTo('/playlists/:id/server-info', { id }), readServerInfo),
      block(pathTo('/playlists/:id/health', { id }), readPlaylistHealth),
      this.fetchAvailabilityStats(playlistId, DEFAULT_PERIOD_DAYS, signal).catch(orNull),
    ]);
    return {
      ...playlist,
      expirationDate: playlist.expirationDate ?? serverInfo?.expirationDate ?? null,
      ranking,
      downtimes,
      activeDevices,
      networkMetrics,
      serverInfo,
      health,
      availabilityStats,
    };
  }

  fetchAvailabilityStats(playlistId: string, days: number, signal?: AbortSignal) {
    return this.#get(
      pathTo('/playlists/:id/availability-stats', { id: playlistId, days }),
      readAvailabilityStats,
      'block',
      signal,
    );
  }

  fetchUptimeHistory(playlistId: string, days: number, signal?: AbortSignal) {
    return this.#get(
      pathTo('/playlists/:id/health/uptime-history', { id: playlistId, days }),
      readUptimeHistory,
      'uptime',
      signal,
    );
  }

  async fetchLibraryAnalytics(playlistId: string, signal?: AbortSignal) {
    const path = pathTo(ANALYTICS, { id: playlistId });
    const data: MembersAt<typeof ANALYTICS> = await this.#get(path, object, 'library', signal);
    if (data.status === 'NO_CACHE') throw new Failure('unavailable');
    return readLibraryAnalytics(data);
  }

  /**
   * Asks the backend to check the provider now. Never rejects, because the details are reloaded either way.
   */
  async forceMonitoringRefresh(playlistId: string) {
    const path = pathTo('/monitoring/force/:id', { id: playlistId });
    await this.http.post(path, undefined, { timeoutMs: TIMEOUTS_MS.force }).catch(ignoreExpectedFailure);
  }

  /** The backend may have to read the whole film list for this. */
  analyzeContentSpeed(playlistId: string, signal?: AbortSignal): Promise<ContentSpeedInfo> {
    return this.#get(pathTo(SPEED, { id: playlistId }), readContentSpeedInfo, 'speed', signal);
  }

  /** Returns the backend's stored analysis without starting a new one. */
  fetchCachedContentSpeed(playlistId: string, signal?: AbortSignal) {
    return this.#get(
      pathTo(SPEED, { id: playlistId, cacheOnly: '1' }),
      readContentSpeedInfo,
      'storedSpeed',
      signal,
    );
  }

  async fetchContentSpeedCandidates(playlistId: string, signal?: AbortSignal) {
    const path = pathTo(CANDIDATES, { id: playlistId });
    const data: MembersAt<typeof CANDIDATES> = await this.#get(path, object, 'candidates', signal);
    return [data.cinema, data.streaming].flatMap(list(readContentSpeedCandidate));
  }

  async submitContentSpeed(
    playlistId: string,
    movies: readonly ContentSpeedEntry[],
    total: number,
    signal?: AbortSignal,
  ) {
    const options = { timeoutMs: TIMEOUTS_MS.submission, signal };
    const response = await this.http.post(pathTo(SPEED, { id: playlistId }), { movies, total }, options);
    return readContentSpeedInfo(readData(response));
  }

  async #get<Template extends GetPath, Value>(
    path: PathFor<Template>,
    read: Reader<Value>,
    timeout: keyof typeof TIMEOUTS_MS,
    signal?: AbortSignal,
  ) {
    return read(readData(await this.http.get(path, { timeoutMs: TIMEOUTS_MS[timeout], signal })));
  }
}

function readDevices(data: unknown) {
  const { devices }: MembersAt<'/me/subscription/devices'> = Array.isArray(data)
    ? { devices: data }
    : object(data);
  return list(readActiveDevice)(devices);
}
