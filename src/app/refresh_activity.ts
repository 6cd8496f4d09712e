import { HOUR_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { RefreshBucket } from '#core/storage/catalogue_cache_age.ts';
import { pause } from '#core/wait_at_most.ts';
import type { LifeCycles } from './life_cycle.ts';

/** The refresh is delayed so that it does not compete with what the returning viewer opens first. */
const DELAY_MS = 30_000;
const OLD_MS: Record<RefreshBucket, number> = { live6h: 6 * HOUR_MS, catalogue12h: 12 * HOUR_MS };
const log = createLog('RefreshActivity');

export interface RefreshActivityParts {
  playback: Pick<PlaybackActivity, 'isPlaying'>;
  /** A full refresh that the viewer started makes this one unnecessary. */
  isRefreshingAll(): boolean;
  lifeCycles: Pick<LifeCycles, 'staleRefreshes'>;
  /** How old the stored lists of the playlist are; null when there are none. */
  cacheAge(bucket: RefreshBucket, playlistId: string): Promise<number | null>;
}

/** Reloads the lists of the active playlist if they went stale while the viewer was away, but never during playback. */
export class RefreshActivity {
  readonly #parts: RefreshActivityParts;
  #isRunning = false;

  constructor(parts: RefreshActivityParts) {
    this.#parts = parts;
  }

  async refreshIfStale(playlistId: string | null) {
    if (this.#parts.isRefreshingAll() || this.#isRunning || !playlistId) return;
    this.#isRunning = true;
    try {
      await pause(DELAY_MS);
      for (const bucket of ['live6h', 'catalogue12h'] as const) await this.#refresh(bucket, playlistId);
    } catch (error) {
      log('refreshIfStale error:', error);
    } finally {
      this.#isRunning = false;
    }
  }

  async #refresh(bucket: RefreshBucket, playlistId: string) {
    if (this.#mustWait) return;
    const ageMs = await this.#parts.cacheAge(bucket, playlistId);
    if (ageMs === null || ageMs < OLD_MS[bucket]) return;
    log(`${bucket}: ${Math.floor(ageMs / 60_000)} min old, loaded anew`);
    for (const reload of this.#parts.lifeCycles.staleRefreshes(bucket)) if (!this.#mustWait) await reload();
  }

  get #mustWait() {
    return this.#parts.isRefreshingAll() || this.#parts.playback.isPlaying;
  }
}
