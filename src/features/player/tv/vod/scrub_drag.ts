import type { VodSeeking } from './vod_seeking.ts';

const SLOP_PX = 24;
const SECONDS_PER_PX = 0.2;
const FLING_SECONDS = 0.12;
/** A finger that rested longer than this before lifting does not fling. */
const FLING_WITHIN_MS = 80;

/** From 1 at 600 px/s up to 8 at 3000 px/s. */
const swipeSpeedFactor = (velocity: number) =>
  1 + 7 * Math.min(1, Math.max(0, (Math.abs(velocity) - 600) / 2400));

/** One horizontal drag over the picture. Faster movement covers more time. */
export class ScrubDrag {
  #isScrubbing = false;
  #distancePx = 0;
  #velocity = 0;
  #last: { x: number; atMs: number | null };

  constructor(
    private readonly seeking: VodSeeking,
    x: number,
  ) {
    this.#last = { x, atMs: null };
  }

  move(x: number, atMs: number) {
    const delta = x - this.#last.x;
    if (!this.#isScrubbing) {
      if (Math.abs(delta) < SLOP_PX) return;
      this.#isScrubbing = true;
      this.seeking.beginScrub();
    }
    const elapsedMs = atMs - (this.#last.atMs ?? atMs);
    this.#velocity = elapsedMs > 0 ? (delta / elapsedMs) * 1000 : 0;
    this.#distancePx += delta * swipeSpeedFactor(this.#velocity);
    this.#last = { x, atMs };
    this.seeking.scrubTo(this.#targetAt(this.#distancePx));
  }

  /** Returns false if the drag was only a tap. */
  end(atMs: number) {
    if (!this.#isScrubbing) return false;
    const velocity = atMs - (this.#last.atMs ?? 0) <= FLING_WITHIN_MS ? this.#velocity : 0;
    this.seeking.glideTo(
      this.#targetAt(this.#distancePx + velocity * FLING_SECONDS * swipeSpeedFactor(velocity)),
    );
    return true;
  }

  #targetAt(distancePx: number) {
    return (this.seeking.view.scrub?.start ?? 0) + distancePx * SECONDS_PER_PX;
  }
}
