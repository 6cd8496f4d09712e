import { HOUR_MS } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { toFailure } from '#core/services/failure.ts';
import type { PortalCounts } from '#provider/portal/portal_catalogue.ts';
import type { PlaylistStore } from '../stores/playlist_store.ts';
import { playlistKey } from './playlist.ts';

/** How a playlist works from this device. */
export interface ClientHealth {
  ok: boolean;
  /** The reason for a failure, such as "banned" or "http_403". */
  errorCode: string | null;
  /** What was tried. */
  stage: 'auth' | 'playback';
  expiresAt?: Date | null;
  latencyMs?: number;
  /** How much a portal lists. */
  counts?: PortalCounts | null;
}

const BETWEEN_REPORTS_MS = HOUR_MS;
const SEND_MS = 10_000;
const MOST_REMEMBERED = 200;
const log = createLog('ClientHealth');

/**
 * Reports to the backend how a provider behaves from this device. The same result is
 * sent at most once an hour, unless the playlist has been added anew or leads elsewhere. What a portal lists belongs to
 * the result, and not every report has it.
 */
export class ClientHealthReports {
  readonly #sent = new Map<string, { at: number; outcome: string; hasCounts: boolean }>();

  constructor(
    private readonly http: Pick<BackendClient, 'post'>,
    private readonly playlists: Pick<PlaylistStore, 'playlists'>,
  ) {}

  /** Never rejects. A report that was not delivered is sent again after the next check. */
  async reportClientHealth(playlistId: string, health: ClientHealth) {
    const { ok, errorCode, stage, expiresAt, latencyMs, counts } = health;
    const key = `${playlistId}|${stage}`;
    const playlist = this.playlists.playlists.find(({ id }) => id === playlistId);
    const outcome = `${ok}|${errorCode}|${playlist && playlistKey(playlist)}`;
    const at = Date.now();
    const last = this.#sent.get(key);
    const isNews = last?.outcome !== outcome || (counts && !last.hasCounts);
    if (!isNews && at - last.at < BETWEEN_REPORTS_MS) return;
    const path = pathTo('/playlists/:id/client-health', { id: playlistId });
    const body = {
      ok,
      stage,
      errorCode: errorCode ?? undefined,
      latencyMs,
      expiresAt: expiresAt?.toISOString(),
      ...counts,
    };
    try {
      const { status } = await this.http.post(path, body, { timeoutMs: SEND_MS });
      if (status < 200 || status > 299) return;
    } catch (error) {
      log('not told:', toFailure(error).code);
      return;
    }
    this.#sent.set(key, { at, outcome, hasCounts: Boolean(counts) });
    dropOldest(this.#sent, MOST_REMEMBERED);
  }
}
