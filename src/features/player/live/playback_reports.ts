/*
 * Reports playback outcomes in two ways: as the health of the playlist in use, and as a stream
 * error posted to the backend. Callers wait for neither. A failure takes both ways, a start only
 * the first.
 */
import { createLog } from '#core/log.ts';
import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import { toFailure } from '#core/services/failure.ts';
import type { ClientHealthReports } from '#features/playlists';

export interface PlaybackReportsOptions {
  http: Pick<AuthHttpClient, 'postAuthorized'>;
  health: Pick<ClientHealthReports, 'reportClientHealth'>;
  /** Of the playlist in use. */
  playlistId: () => string | null;
}
export interface FailedPlayback {
  readonly isLive: boolean;
  /** Of the version that played. */
  readonly streamId: number | null;
  readonly type: string;
}

/**
 * One interval for all streams: after an error on stream 7, one on stream 8 four minutes later is
 * not posted.
 */
const BETWEEN_ERRORS_MS = 300_000;
const SEND_MS = 5000;
const log = createLog('Player');

/** Tells the backend how playback goes. Never fails, and nothing is told twice. */
export class PlaybackReports {
  /**
   * Lets the first error through even when the clock still reads less than the interval.
   */
  #toldAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: PlaybackReportsOptions) {}

  reportStarted() {
    this.#reportOutcome(null);
  }

  reportFailed({ isLive, streamId, type }: FailedPlayback) {
    this.#reportOutcome(`${isLive ? 'live' : 'vod'}_${type}`);
    const now = performance.now();
    if (streamId === null || now - this.#toldAt < BETWEEN_ERRORS_MS) return;
    // Set before the request, so a post that fails uses up the interval too.
    this.#toldAt = now;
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
