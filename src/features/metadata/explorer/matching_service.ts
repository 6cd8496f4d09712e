import { EventStream } from '#core/event_stream.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkSuccess, readEnvelope } from '#core/net/response_envelope.ts';
import { isObject, type Row, realOf, textOf, timeOf, wholeNumberOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';
import { ExplorerApi, type ExplorerHttp } from './explorer_api.ts';

const POLL_MS = 2000;
const REQUEST_MS = 15_000;
const LONGEST_RUN_MS = 30_000;
const MOST_NOT_STARTED = 3;

export type MatchingStatus = 'notStarted' | 'running' | 'completed' | 'failed' | 'cancelled';

/** How far the backend has got with matching the playlist's titles to TMDB. */
export interface MatchingProgress {
  readonly status: MatchingStatus;
  readonly total: number;
  readonly matched: number;
  readonly percentage: number;
  readonly currentBatch: number | null;
  readonly estimatedTimeRemaining: number | null;
  readonly startedAt: number | null;
  readonly completedAt: number | null;
  readonly duration: number | null;
  readonly matchedCount: number | null;
  readonly matchRate: string | null;
  readonly error: string | null;
}

export const isFinalMatchingStatus = (status: MatchingStatus) =>
  status !== 'notStarted' && status !== 'running';

function matchingStatusFromText(value: unknown): MatchingStatus {
  const status = String(value).toLowerCase();
  if (status === 'running' || status === 'started' || status === 'in_progress') return 'running';
  return status === 'completed' || status === 'failed' || status === 'cancelled' ? status : 'notStarted';
}

function parseMatchingProgress(data: Row): MatchingProgress {
  const progress = isObject(data.progress) ? data.progress : {};
  return {
    status: matchingStatusFromText(data.status),
    total: wholeNumberOf(progress.total) ?? 0,
    matched: wholeNumberOf(progress.matched) ?? 0,
    percentage: realOf(progress.percentage) ?? 0,
    currentBatch: wholeNumberOf(progress.currentBatch),
    estimatedTimeRemaining: wholeNumberOf(progress.estimatedTimeRemaining),
    startedAt: timeOf(data.startedAt),
    completedAt: timeOf(data.completedAt),
    duration: wholeNumberOf(data.duration),
    matchedCount: wholeNumberOf(data.matchedCount),
    matchRate: textOf(data.matchRate),
    error: textOf(data.error),
  };
}

/** Polls the matching progress for one page until matching ends, never starts or takes too long. */
export class MatchingService {
  readonly progressStream = new EventStream<MatchingProgress>();
  readonly #runs = new Latest();
  #run: PendingRequest | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #current = parseMatchingProgress({});
  #notStartedPolls = 0;
  #startedAt = 0;

  constructor(private readonly http: Pick<ExplorerHttp, 'get'>) {}

  /** Resolves after the first reading. */
  async startPolling() {
    if (this.#run?.isCurrent) return;
    this.#run = this.#runs.next();
    this.#current = parseMatchingProgress({});
    this.#notStartedPolls = 0;
    this.#startedAt = Date.now();
    await this.#poll(this.#run);
  }

  stopPolling() {
    this.#runs.cancel();
    clearTimeout(this.#timer);
  }

  async #poll(run: PendingRequest) {
    const reading = await this.#fetch(run.signal).catch((error) =>
      run.isCurrent ? ignoreExpectedFailure(error) : undefined,
    );
    if (reading && run.isCurrent) this.#publish(reading);
    if (!run.isCurrent) return;
    const { status } = this.#current;
    this.#notStartedPolls = status === 'notStarted' ? this.#notStartedPolls + 1 : 0;
    if (isFinalMatchingStatus(status)) this.stopPolling();
    else if (this.#notStartedPolls >= MOST_NOT_STARTED)
      this.#giveUp('Matching never started (backend not responding)');
    else if (status === 'running' && Date.now() - this.#startedAt > LONGEST_RUN_MS)
      this.#giveUp('Matching timed out client-side');
    else this.#timer = setTimeout(() => void this.#poll(run), POLL_MS);
  }

  async #fetch(signal: AbortSignal) {
    const response = await this.http.get('/explorer/matching-progress', {
      timeoutMs: REQUEST_MS,
      signal,
    });
    if (response.status === 404) return parseMatchingProgress({});
    checkSuccess(response);
    const { success, data } = readEnvelope(response);
    if (success !== true) throw new Failure('format');
    return parseMatchingProgress(isObject(data) ? data : {});
  }

  #giveUp(error: string) {
    this.stopPolling();
    this.#publish({ ...this.#current, status: 'failed', error });
  }

  #publish(progress: MatchingProgress) {
    this.#current = progress;
    this.progressStream.add(progress);
  }
}

export interface PlaylistMatchingProgress {
  /** "NOT_STARTED", "RUNNING", "COMPLETED" or "FAILED". */
  readonly status: string;
  readonly progress: number;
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
        progress: wholeNumberOf(data.progress) ?? 0,
        totalItems: wholeNumberOf(data.totalItems) ?? 0,
      };
    } catch (error) {
      ignoreExpectedFailure(error);
      return null;
    }
  }
}
