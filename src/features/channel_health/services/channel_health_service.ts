import type { TFunction } from 'i18next';
import type { BackendClient } from '#core/net/backend_client.ts';
import { BackendRefusal, checkSuccess, readData, readEnvelope } from '#core/net/response_envelope.ts';
import { isObject, objectsOf } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import {
  type PinnedChannel,
  readBackendPin,
  readCategoryOverview,
  readHealthHistory,
  readHealthResult,
  readScanResult,
  readSearchHit,
} from './records.ts';

const TIMEOUT_MS = 15_000;
const SCAN_TIMEOUT_MS = 120_000;
const LONGEST_COOLDOWN_SECONDS = 3600;

/** The backend refused a scan as too frequent. */
export class ScanCooldownError extends BackendRefusal {
  constructor(
    text: string | null,
    readonly cooldownRemainingSeconds: number,
  ) {
    super(429, null, text, null);
  }
}

/** The backend scans the streams; this client only asks and reads. */
export class ChannelHealthService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'delete' | 'patch'>) {}

  fetchSampleScan(playlistId: string, force: boolean) {
    return this.#scan(
      playlistId,
      { mode: 'sample', samplePerCategory: '5', ...firstPage(force) },
      SCAN_TIMEOUT_MS,
    );
  }

  fetchFullScan(playlistId: string) {
    return this.#scan(playlistId, { mode: 'all' }, TIMEOUT_MS);
  }

  fetchCategoryScan(playlistId: string, category: string, force: boolean) {
    return this.#scan(playlistId, { category, ...firstPage(force) }, SCAN_TIMEOUT_MS);
  }

  async fetchCategories(playlistId: string) {
    return readCategoryOverview(dataOf(await this.#get(playlistId, '/channels/categories', {}, 45_000)));
  }

  async fetchHealthHistory(playlistId: string) {
    return readHealthHistory(dataOf(await this.#get(playlistId, '/channels/health/history', { days: '7' })));
  }

  async searchChannels(playlistId: string, query: string) {
    const response = await this.#get(playlistId, '/channels/search', { q: query, limit: '20' });
    return response.status === 400 ? [] : objectsOf(dataOf(response).results).map(readSearchHit);
  }

  async deepProbeChannel(playlistId: string, index: number) {
    return readHealthResult(
      dataOf(await this.#get(playlistId, `/channels/${index}/health`, { deep: 'true' }, 30_000)),
    );
  }

  async fetchPinnedChannels(playlistId: string) {
    return objectsOf(dataOf(await this.#get(playlistId, '/pinned-channels')).channels).map(readBackendPin);
  }

  async pinChannel(playlistId: string, { index, name, group, logoUrl, resolution, audio }: PinnedChannel) {
    const body = { channelIndex: index, channelName: name, channelGroup: group, logoUrl, resolution, audio };
    checkSuccess(
      await this.http.post(pathOf(playlistId, '/pinned-channels'), body, { timeoutMs: TIMEOUT_MS }),
    );
  }

  async unpinChannel(playlistId: string, index: number) {
    checkSuccess(
      await this.http.delete(pathOf(playlistId, `/pinned-channels/${index}`), undefined, {
        timeoutMs: TIMEOUT_MS,
      }),
    );
  }

  async reorderPinnedChannels(playlistId: string, indexes: readonly number[]) {
    const order = indexes.map((channelIndex, position) => ({ channelIndex, position }));
    checkSuccess(
      await this.http.patch(
        pathOf(playlistId, '/pinned-channels/reorder'),
        { order },
        { timeoutMs: TIMEOUT_MS },
      ),
    );
  }

  async #scan(playlistId: string, query: Record<string, string>, timeoutMs: number) {
    const response = await this.#get(playlistId, '/channels/health', query, timeoutMs);
    if (response.status !== 429) return readScanResult(dataOf(response));
    const { message, errors } = readEnvelope(response);
    const seconds = Number(
      /cooldownRemaining: (\d+)s/.exec(Array.isArray(errors) ? String(errors[0]) : '')?.[1] ?? 0,
    );
    throw new ScanCooldownError(
      typeof message === 'string' ? message : null,
      Math.min(seconds, LONGEST_COOLDOWN_SECONDS),
    );
  }

  #get(playlistId: string, path: string, query: Record<string, string> = {}, timeoutMs = TIMEOUT_MS) {
    const search = new URLSearchParams(query).toString();
    return this.http.get(pathOf(playlistId, path) + (search && `?${search}`), { timeoutMs });
  }
}

const pathOf = (playlistId: string, path: string) => `/playlists/${encodeURIComponent(playlistId)}${path}`;
const firstPage = (force: boolean) => ({ page: '1', limit: '500', ...(force && { forceRefresh: 'true' }) });

function dataOf(response: Parameters<typeof readData>[0]) {
  // Backends name this reason in different members of the body.
  if (response.status !== 200 && response.text.includes('PROVIDER_REFUSES_SERVER'))
    throw new BackendRefusal(response.status, 'PROVIDER_REFUSES_SERVER', null, null);
  const data = readData(response);
  if (!isObject(data)) throw new Failure('format');
  return data;
}

export function channelHealthErrorText(t: TFunction, failure: Failure) {
  if (!(failure instanceof BackendRefusal)) {
    if (failure.code === 'format') return t('channelHealth.errors.loadFailed');
    return t(failure.code === 'timeout' ? 'channelHealth.errors.timeout' : 'channelHealth.errors.connection');
  }
  const { reason, status, text } = failure;
  if (reason === 'PROVIDER_REFUSES_SERVER') return t('contentSpeed.providerRefusesServer');
  if (reason === 'MAC_PORTAL_NOT_SUPPORTED' || text?.includes('MAC Portal'))
    return t('channelHealth.macPortalNotSupported');
  if (reason === 'PLAYLIST_LINE_BUSY') return t('channelHealth.errors.lineBusy');
  if (failure instanceof ScanCooldownError) return text ?? t('channelHealth.errors.tooFrequent');
  if (status === 429) return text ?? t('channelHealth.errors.rateLimited');
  if ([500, 502, 503, 504].includes(status)) return t('channelHealth.errors.unavailable');
  return text || t('channelHealth.errors.loadFailed');
}
