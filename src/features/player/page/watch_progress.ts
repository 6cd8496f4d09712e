import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const EVERY_MS = 15_000;
const SAME_PLACE_MS = 999;

/** Tells whoever opened a film how far the viewer is. */
export class WatchProgress implements PlayerPart {
  #toldMs = -2;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { isLive, onProgress } = this.page.launch;
    if (!isLive && onProgress) this.page.every(EVERY_MS, () => this.report());
  }

  /** Also before an episode gives way to another, and when the viewer leaves. */
  report() {
    const { engine, launch } = this.page;
    const positionMs = Math.round(engine.state.positionSeconds * 1000);
    const durationMs = Math.round(engine.state.durationSeconds * 1000);
    if (launch.isLive || positionMs <= 0 || durationMs <= 0) return;
    if (Math.abs(positionMs - this.#toldMs) <= SAME_PLACE_MS) return;
    this.#toldMs = positionMs;
    launch.onProgress?.(positionMs, durationMs);
  }

  release() {
    // Whoever hears it may change what is on the screen: not while this page is being taken off it.
    queueMicrotask(() => this.report());
  }
}
