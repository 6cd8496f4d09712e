import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const EVERY_MS = 15_000;
const SAME_PLACE_MS = 999;
const NEVER = Number.NEGATIVE_INFINITY;

/** Reports the viewer's position to the launch's `onProgress`. */
export class WatchProgress implements PlayerPart {
  #reportedMs = NEVER;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    if (this.page.vodLaunch?.onProgress) this.page.every(EVERY_MS, () => this.report());
  }

  /** Also called before a switch and when the viewer leaves. */
  report() {
    const { parts, vodLaunch, view } = this.page;
    const positionMs = Math.round(parts.resume.positionSeconds * 1000);
    const durationMs = Math.round(parts.resume.durationSeconds * 1000);
    // Until the first frame, nobody has seen anything of it.
    if (!view.isVideoReady || positionMs <= 0 || durationMs <= 0) return;
    if (Math.abs(positionMs - this.#reportedMs) <= SAME_PLACE_MS) return;
    this.#reportedMs = positionMs;
    vodLaunch?.onProgress?.(positionMs, durationMs);
  }

  beforeOpening() {
    this.#reportedMs = NEVER;
  }

  windowCloses() {
    this.report();
  }

  dispose() {
    // Deferred, because the callback may update other screens while React is unmounting this one.
    queueMicrotask(() => this.report());
  }
}
