/*
 * Asks the backend for channel health and turns its answers into records. A request fills in a
 * path, is sent with a timeout suited to it, and its answer goes through `dataOf`, which raises
 * refusals, to a reader from records.ts; changes to pins are only checked for success. The scans
 * share `#scan`, which turns status 429 into a cooldown error. `channelHealthErrorText` is the
 * other end of that path and chooses the words a user sees for a failure.
 */
import type { TFunction } from 'i18next';
import type { BackendClient } from '#core/net/backend_client.ts';
import { type FilledPath, pathTo } from '#core/net/path_to.ts';
import {
  type BackendAnswer,
  BackendRefusal,
  checkGone,
  checkSuccess,
  readEnvelope,
  readMembers,
} from '#core/net/response_envelope.ts';
import { objectsOf } from '#core/read_values.ts';
import type { Failure } from '#platform/contract.ts';
import {
  type PinnedChannel,
  readBackendPin,
  readCategoryOverview,
  readHealthHistory,
  readHealthResult,
  readScanResult,
  readSearchHit,
} from './records.ts';

const SCAN = '/playlists/:id/channels/health';
const PINS = '/playlists/:id/pinned-channels';
const TIMEOUT_MS = 15_000;
/**
 * For sample and category scans, which may have to wait for the backend to test streams. A full
 * scan only reads stored results and uses the short timeout.
 */
const SCAN_TIMEOUT_MS = 120_000;
/**
 * Caps a waiting time that is read out of an error text.
 */
const LONGEST_COOLDOWN_SECONDS = 3600;

/** The backend refused a scan as too frequent. */
export class ScanCooldownError extends BackendRefusal {
  /**
   * Has no reason code, so `channelHealthErrorText` knows it by its class.
   */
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

  fetchSampleScan(id: string, force: boolean) {
    return this.#scan(
      pathTo(SCAN, { id, mode: 'sample', samplePerCategory: 5, ...firstPage(force) }),
      SCAN_TIMEOUT_MS,
    );
  }

  /**
   * Takes no `force`, as there is nothing to test again: it reads what is stored.
   */
  fetchFullScan(id: string) {
    return this.#scan(pathTo(SCAN, { id, mode: 'all' }), TIMEOUT_MS);
  }

  fetchCategoryScan(id: string, category: string, force: boolean) {
    return this.#scan(pathTo(SCAN, { id, category, ...firstPage(force) }), SCAN_TIMEOUT_MS);
  }

  async fetchCategories(id: string) {
    const path = pathTo('/playlists/:id/channels/categories', { id });
    return readCategoryOverview(dataOf(await this.http.get(path, { timeoutMs: 45_000 })));
  }

  async fetchHealthHistory(id: string) {
    const path = pathTo('/playlists/:id/channels/health/history', { id, days: 7 });
    return readHealthHistory(dataOf(await this.http.get(path, { timeoutMs: TIMEOUT_MS })));
  }

  /**
   * Status 400 counts as "no hits" and not as a failure, so it has to be tested before `dataOf`
   * sees the answer.
   */
  async searchChannels(id: string, query: string) {
    const path = pathTo('/playlists/:id/channels/search', { id, q: query, limit: 20 });
    const response = await this.http.get(path, { timeoutMs: TIMEOUT_MS });
    return response.status === 400 ? [] : objectsOf(dataOf(response).results).map(readSearchHit);
  }

  async deepProbeChannel(id: string, index: number) {
    const path = pathTo('/playlists/:id/channels/:index/health', { id, index, deep: 'true' });
    return readHealthResult(dataOf(await this.http.get(path, { timeoutMs: 30_000 })));
  }

  async fetchPinnedChannels(id: string) {
    const answer = await this.http.get(pathTo(PINS, { id }), { timeoutMs: TIMEOUT_MS });
    return objectsOf(dataOf(answer).channels).map(readBackendPin);
  }

  /**
   * Sends the channel under the backend's member names. The status, response time and time of
   * pinning stay behind.
   */
  async pinChannel(id: string, { index, name, group, logoUrl, resolution, audio }: PinnedChannel) {
    const body = { channelIndex: index, channelName: name, channelGroup: group, logoUrl, resolution, audio };
    checkSuccess(await this.http.post(pathTo(PINS, { id }), body, { timeoutMs: TIMEOUT_MS }));
  }

  async unpinChannel(id: string, index: number) {
    const path = pathTo('/playlists/:id/pinned-channels/:index', { id, index });
    checkGone(await this.http.delete(path, undefined, { timeoutMs: TIMEOUT_MS }));
  }

  /**
   * The place in the array becomes the position, from 0: [42, 7] sends channel 42 at 0 and channel
   * 7 at 1.
   */
  async reorderPinnedChannels(id: string, indexes: readonly number[]) {
    const order = indexes.map((channelIndex, position) => ({ channelIndex, position }));
    const path = pathTo('/playlists/:id/pinned-channels/reorder', { id });
    checkSuccess(await this.http.patch(path, { order }, { timeoutMs: TIMEOUT_MS }));
  }

  async #scan(path: FilledPath<typeof SCAN>, timeoutMs: number) {
    const response = await this.http.get(path, { timeoutMs });
    if (response.status !== 429) return readScanResult(dataOf(response));
    const { message, errors } = readEnvelope(response);
    // The remaining time stands inside the first error text: "cooldownRemaining: 90s" gives 90.
    // Without such a text it is 0, and 7200 is cut to 3600 below.
    const seconds = Number(
      /cooldownRemaining: (\d+)s/.exec(Array.isArray(errors) ? String(errors[0]) : '')?.[1] ?? 0,
    );
    throw new ScanCooldownError(
      typeof message === 'string' ? message : null,
      Math.min(seconds, LONGEST_COOLDOWN_SECONDS),
    );
  }
}

const firstPage = (force: boolean) => ({ page: 1, limit: 500, forceRefresh: force ? 'true' : null }) as const;

/**
 * Looks for the marker in the raw text of an answer that is not 200, before its members are read,
 * so that the refusal carries a reason `channelHealthErrorText` knows.
 */
function dataOf<Data>(response: BackendAnswer<Data>) {
  // Backends name this reason in different members of the body.
  if (response.status !== 200 && response.text.includes('PROVIDER_REFUSES_SERVER'))
    throw new BackendRefusal(response.status, 'PROVIDER_REFUSES_SERVER', null, null);
  return readMembers(response);
}

/**
 * The order of the checks matters. Named reasons win over the status, and a cooldown, which also
 * has status 429, must be caught before the plain 429 that a search, for example, can meet. For
 * 429 the backend's own message is preferred. For 500, 502, 503 and 504 it is passed over for a
 * general text.
 */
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
