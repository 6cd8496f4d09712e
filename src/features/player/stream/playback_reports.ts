import { createLog } from '#core/log.ts';
import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import { toFailure } from '#core/services/failure.ts';
import type { ClientHealthReports } from '#features/playlists';

export interface PlaybackReportsOptions {
  http: Pick<AuthHttpClient, 'postAuthorized'>;
  health: Pick<ClientHealthReports, 'reportClientHealth'>;
  /** Returns the id of the active playlist. */
  playlistId: () => string | null;
}
export interface FailedPlayback {
  readonly isLive: boolean;
  /** The stream id of the version that failed. */
  readonly streamId: number | null;
  readonly type: string;
}

const BETWEEN_ERRORS_MS = 300_000;
const SEND_MS = 5000;
const log = createLog('Player');

/** Reports playback outcomes to the backend. Never throws, and never retries. */
export class PlaybackReports {
  #reportedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: PlaybackReportsOptions) {}

  reportStarted() {
    this.#reportOutcome(null);
  }

  reportFailed({ isLive, streamId, type }: FailedPlayback) {
    this.#reportOutcome(`${isLive ? 'live' : 'vod'}_${type}`);
    const now = performance.now();
    if (streamId === null || now - this.#reportedAt < BETWEEN_ERRORS_MS) return;
    this.#reportedAt = now;
    this.options.http
      .postAuthorized('/player/report-stream-error', { streamId, errorType: type }, { timeoutMs: SEND_MS })
      .catch((error) => log('not told:', toFailure(error).code));
  }

  #reportOutcome(errorCode: string | null) {
    const playlistId = this.options.playlistId();
    if (!playlistId) return;
    void this.options.health.reportClientHealth(playlistId, {
      ok: errorCode === null,
      stage: 'playback',
      errorCode,
    });
  }
}
