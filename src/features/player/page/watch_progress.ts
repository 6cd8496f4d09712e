import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const EVERY_MS = 15_000;
const SAME_PLACE_MS = 999;

/** Reports the viewer's position to the launch's `onProgress`. */
export class WatchProgress implements PlayerPart {
  #reportedMs = -2;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    if (this.page.vodLaunch?.onProgress) this.page.every(EVERY_MS, () => this.report());
  }

  /** Also called before a switch and when the viewer leaves. */
  report() {
    const { engine, vodLaunch } = this.page;
    const positionMs = Math.round(engine.state.positionSeconds * 1000);
    const durationMs = Math.round(engine.state.durationSeconds * 1000);
    if (positionMs <= 0 || durationMs <= 0) return;
    if (Math.abs(positionMs - this.#reportedMs) <= SAME_PLACE_MS) return;
    this.#reportedMs = positionMs;
    vodLaunch?.onProgress?.(positionMs, durationMs);
  }

  release() {
    // Deferred, because the callback may update other screens while React is unmounting this one.
    queueMicrotask(() => this.report());
  }
}
