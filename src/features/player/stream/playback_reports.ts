import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { toFailure } from '#core/services/failure.ts';
import type { ClientHealthReports } from '#features/playlists';

export interface PlaybackReportsOptions {
  http: Pick<BackendClient, 'post'>;
  health: Pick<ClientHealthReports, 'reportClientHealth'>;
  activePlaylistId: () => string | null;
}
export interface FailedPlayback {
  /** The playlist that the stream comes from. */
  readonly playlistId: string | null;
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

  reportStarted(playlistId: string | null) {
    this.#reportOutcome(playlistId, null);
  }

  reportFailed({ playlistId, isLive, streamId, type }: FailedPlayback) {
    this.#reportOutcome(playlistId, `${isLive ? 'live' : 'vod'}_${type}`);
    // The report itself names no playlist.
    if (playlistId !== this.options.activePlaylistId()) return;
    const now = performance.now();
    if (streamId === null || now - this.#reportedAt < BETWEEN_ERRORS_MS) return;
    this.#reportedAt = now;
    this.options.http
      .post(
        '/player/report-stream-error',
        { streamId, errorType: type },
        { timeoutMs: SEND_MS, changesPlaylist: true },
      )
      .catch((error) => log('not told:', toFailure(error).code));
  }

  #reportOutcome(playlistId: string | null, errorCode: string | null) {
    if (!playlistId) return;
    void this.options.health.reportClientHealth(playlistId, {
      ok: errorCode === null,
      stage: 'playback',
      errorCode,
    });
  }
}
