import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const EVERY_MS = 15_000;
const HOLD_EVERY_MS = 1000;
const SAME_PLACE_MS = 999;
const NEVER = Number.NEGATIVE_INFINITY;

/** Reports the viewer's position to the launch's `onProgress`, and between two reports to `holdProgress`. */
export class WatchProgress implements PlayerPart {
  #reportedMs = NEVER;
  #held = new AbortController();

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { page } = this;
    if (!page.vodLaunch?.onProgress) return;
    page.every(EVERY_MS, () => this.report());
    page.every(HOLD_EVERY_MS, () => this.#hold());
  }

  /** Also called before a switch and when the viewer leaves. */
  report() {
    this.#held.abort();
    this.#tell();
  }

  beforeOpening() {
    this.#reportedMs = NEVER;
  }

  windowCloses() {
    // A report may have to wait for the answer to the last one, which this page will not live to see.
    this.#hold();
    this.#tell();
  }

  dispose() {
    // Deferred, because the callback may update other screens while React is unmounting this one.
    queueMicrotask(() => this.report());
  }

  #tell() {
    const place = this.#newPlace();
    if (!place) return;
    this.#reportedMs = place.positionMs;
    this.page.vodLaunch?.onProgress?.(place.positionMs, place.durationMs);
  }

  #hold() {
    this.#held.abort();
    const place = this.#newPlace();
    if (!place) return;
    this.#held = new AbortController();
    this.page.vodLaunch?.holdProgress?.(place.positionMs, place.durationMs, this.#held.signal);
  }

  /** Null if it has been reported already. */
  #newPlace() {
    const { parts, view } = this.page;
    const positionMs = Math.round(parts.resume.positionSeconds * 1000);
    const durationMs = Math.round(parts.resume.durationSeconds * 1000);
    // Until the first frame, nobody has seen anything of it.
    if (!view.isVideoReady || positionMs <= 0 || durationMs <= 0) return null;
    return Math.abs(positionMs - this.#reportedMs) > SAME_PLACE_MS ? { positionMs, durationMs } : null;
  }
}
