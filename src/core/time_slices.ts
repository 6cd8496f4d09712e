import { pause } from './wait_at_most.ts';

/** Even on a device that is five times slower, nobody notices it. */
const SLICE_MS = 8;

/** For long work that cannot leave the page: `await slices.rest()` now and then, and everything else has its turn. */
export class TimeSlices {
  #endsAt = performance.now() + SLICE_MS;

  async rest() {
    if (performance.now() < this.#endsAt) return;
    await pause(0);
    this.#endsAt = performance.now() + SLICE_MS;
  }
}
