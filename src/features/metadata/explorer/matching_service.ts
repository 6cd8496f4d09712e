/*
 * Follows the backend's matching by asking for its progress every two seconds and publishing each
 * reading on a stream. A run starts in `startPolling` and goes round through `#poll`, which
 * fetches, publishes, judges and sets the next timer, until a status is final, the run is overdue
 * or `stopPolling` is called. `PlaylistMatchingService` asks just once per call and keeps no
 * status.
 */
import type * as Api from '#api/index.ts';
import { EventStream } from '#core/event_stream.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkSuccess, readEnvelope } from '#core/net/response_envelope.ts';
import { rowOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';
import { ExplorerApi, type ExplorerHttp } from './explorer_api.ts';

const POLL_MS = 2000;
const REQUEST_MS = 15_000;
const LONGEST_RUN_MS = 30_000;
const MOST_NOT_STARTED = 3;

export type MatchingStatus = 'notStarted' | 'running' | 'completed' | 'failed' | 'cancelled';

export const isFinalMatchingStatus = (status: MatchingStatus) =>
  status !== 'notStarted' && status !== 'running';

/**
 * Anything unrecognised, a missing status included, reads as not started and so counts towards
 * that limit; "IN_PROGRESS" gives running.
 */
function matchingStatusFromText(value: unknown): MatchingStatus {
  const status = String(value).toLowerCase();
  if (status === 'running' || status === 'started' || status === 'in_progress') return 'running';
  return status === 'completed' || status === 'failed' || status === 'cancelled' ? status : 'notStarted';
}

/**
 * Polls the backend's matching of the playlist with TMDB for one page. Matching that never starts or takes
 * too long counts as failed.
 */
export class MatchingService {
  readonly statusStream = new EventStream<MatchingStatus>();
  readonly #runs = new Latest();
  #run: PendingRequest | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #status: MatchingStatus = 'notStarted';
  #notStartedPolls = 0;
  #startedAt = 0;

  constructor(private readonly http: Pick<ExplorerHttp, 'get'>) {}

  /** Resolves after the first reading. */
  async startPolling() {
    // A repeated call during a run returns at once and leaves its counters and start time alone.
    if (this.#run?.isCurrent) return;
    this.#run = this.#runs.next();
    this.#status = 'notStarted';
    this.#notStartedPolls = 0;
    this.#startedAt = Date.now();
    await this.#poll(this.#run);
  }

  stopPolling() {
    this.#runs.cancel();
    clearTimeout(this.#timer);
  }

  async #poll(run: PendingRequest) {
    // A failed read gives no reading, so the last status stands and polling goes on. Before
    // matching has started, such a failure therefore counts as one more poll without a start.
    const reading = await this.#fetch(run.signal).catch((error) =>
      run.isCurrent ? ignoreExpectedFailure(error) : undefined,
    );
    if (reading && run.isCurrent) this.#publish(reading);
    // Asked again because a listener may have stopped the polling during the publishing above;
    // without this a timer would be set for a dead run.
    if (!run.isCurrent) return;
    const status = this.#status;
    this.#notStartedPolls = status === 'notStarted' ? this.#notStartedPolls + 1 : 0;
    // With quick answers the third poll without a start comes after about 4 seconds. The 30
    // seconds for a running status count from `startPolling`, not from the first running reading.
    const isOverdue =
      this.#notStartedPolls >= MOST_NOT_STARTED ||
      (status === 'running' && Date.now() - this.#startedAt > LONGEST_RUN_MS);
    if (!isFinalMatchingStatus(status) && !isOverdue) {
      this.#timer = setTimeout(() => void this.#poll(run), POLL_MS);
      return;
    }
    // The run ends before the failure is published, so a listener that calls `startPolling` in
    // response gets a new run.
    this.stopPolling();
    if (isOverdue) this.#publish('failed');
  }

  async #fetch(signal: AbortSignal) {
    const response = await this.http.get('/explorer/matching-progress', {
      timeoutMs: REQUEST_MS,
      signal,
    });
    // Has to come before `checkSuccess`, so that a 404 is a reading that gets published and not a
    // failure.
    if (response.status === 404) return 'notStarted';
    checkSuccess(response);
    const { success, data } = readEnvelope(response);
    if (success !== true) throw new Failure('format');
    const { status }: Api.Unread<Api.MatchingProgress> = rowOf(data);
    return matchingStatusFromText(status);
  }

  #publish(status: MatchingStatus) {
    this.#status = status;
    this.statusStream.add(status);
  }
}

export interface PlaylistMatchingProgress {
  /** "NOT_STARTED", "RUNNING", "COMPLETED" or "FAILED". */
  readonly status: string;
  readonly totalItems: number;
}

/** Reads the matching progress of one playlist, for the start-up loaders. */
export class PlaylistMatchingService {
  constructor(private readonly http: ExplorerHttp) {}

  /** Null after any failure. */
  async getProgress(playlistId: string): Promise<PlaylistMatchingProgress | null> {
    try {
      const path = pathTo('/playlists/:id/matching-progress', { id: playlistId });
      const data = await new ExplorerApi(this.http).get(path, { timeoutMs: REQUEST_MS });
      return {
        status: textOf(data.status) ?? 'UNKNOWN',
        totalItems: wholeNumberOf(data.totalItems) ?? 0,
      };
    } catch (error) {
      ignoreExpectedFailure(error);
      return null;
    }
  }
}
