import { HOUR_MS, isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { RefreshBucket } from '#core/storage/catalogue_cache_age.ts';
import { pause } from '#core/wait_at_most.ts';
import type { LifeCycles } from './life_cycle.ts';

/** A timer for hours would stand still while the machine sleeps, so the clock is looked at often. */
const BETWEEN_LOOKS_MS = 5 * MINUTE_MS;
/** A list that could not be loaded stays old, and its provider is not to be asked at every look. */
const BETWEEN_ATTEMPTS_MS = 30 * MINUTE_MS;
/** The refresh is delayed so that it does not compete with what the returning viewer opens first. */
const DELAY_MS = 30_000;
const OLD_MS: Record<RefreshBucket, number> = { live6h: 6 * HOUR_MS, catalogue12h: 12 * HOUR_MS };
const log = createLog('RefreshActivity');

export interface RefreshActivityParts {
  playback: Pick<PlaybackActivity, 'isPlaying'>;
  /** A full refresh that the viewer started makes this one unnecessary. */
  isRefreshingAll(): boolean;
  /** Whether the viewer can see the application. */
  isInView(): boolean;
  activePlaylistId(): string | null;
  lifeCycles: Pick<LifeCycles, 'staleRefreshes' | 'refreshOld'>;
  /** How old the stored lists of the playlist are; null when there are none. */
  cacheAge(bucket: RefreshBucket, playlistId: string): Promise<number | null>;
}

/**
 * Reloads what has grown old, in a window that stays open and when the viewer comes back to it,
 * but never during playback.
 */
export class RefreshActivity {
  readonly #parts: RefreshActivityParts;
  readonly #attemptedAt = new Map<string, number>();
  #timer: ReturnType<typeof setInterval> | undefined;
  #isRunning = false;

  constructor(parts: RefreshActivityParts) {
    this.#parts = parts;
  }

  start() {
    this.#timer = setInterval(() => void this.#look(), BETWEEN_LOOKS_MS);
  }

  dispose() {
    clearInterval(this.#timer);
  }

  /** For a viewer who has just come back. */
  refreshIfStale() {
    return this.#refreshLists(DELAY_MS);
  }

  async #look() {
    if (!this.#parts.isInView() || this.#mustWait) return;
    await this.#parts.lifeCycles.refreshOld();
    await this.#refreshLists(0);
  }

  async #refreshLists(delayMs: number) {
    const playlistId = this.#parts.activePlaylistId();
    if (this.#parts.isRefreshingAll() || this.#isRunning || !playlistId) return;
    this.#isRunning = true;
    try {
      await pause(delayMs);
      for (const bucket of ['live6h', 'catalogue12h'] as const) await this.#refresh(bucket, playlistId);
    } catch (error) {
      log('refreshIfStale error:', error);
    } finally {
      this.#isRunning = false;
    }
  }

  async #refresh(bucket: RefreshBucket, playlistId: string) {
    const attempt = `${bucket} ${playlistId}`;
    if (this.#mustWait || isYoungerThan(BETWEEN_ATTEMPTS_MS, this.#attemptedAt.get(attempt) ?? 0)) return;
    const ageMs = await this.#parts.cacheAge(bucket, playlistId);
    if (ageMs === null || ageMs < OLD_MS[bucket]) return;
    this.#attemptedAt.set(attempt, Date.now());
    log(`${bucket}: ${Math.floor(ageMs / MINUTE_MS)} min old, loaded anew`);
    for (const reload of this.#parts.lifeCycles.staleRefreshes(bucket)) if (!this.#mustWait) await reload();
  }

  get #mustWait() {
    return this.#parts.isRefreshingAll() || this.#parts.playback.isPlaying;
  }
}
