const SECOND_MS = 1000;
const MOST_MISSED = 0.25;
const BAD_SECONDS = 3;
/** Two thirds of the width and height, then half of the full ones. */
const STEPS = [4 / 9, 9 / 16];
const HARDLY_MISSED = 0.05;
const QUICK_MS = 60;
const CALM_MS = 4000;
const LONGEST_WAIT_MS = 5 * 60_000;
/** A larger size that the page took for so long was no mistake. */
const PROVED_MS = 30_000;

/**
 * Makes frames smaller when the page cannot take all of them, and larger again when it could. A browser may pass
 * each frame through its main process into new memory, which takes longer than drawing it.
 */
export class FrameLimit {
  /** The sizes, in pixels, that were too much for the page. Each is larger than the next. */
  readonly #tooMuch: number[] = [];
  #lastAt = Number.NEGATIVE_INFINITY;
  /** The second that is counted. It may lie in the future. */
  #secondAt = 0;
  #frames = 0;
  #missed = 0;
  #badSeconds = 0;
  /** Of the frames that have been drawn in this second. */
  #drawn = { count: 0, msPerPixel: 0 };
  #calmSince = 0;
  #shrunkAt = 0;
  #grownAt = Number.NEGATIVE_INFINITY;
  #waitMs = CALM_MS;

  constructor(private readonly onChange: () => void) {}

  /** What is left of the width and height of a frame with so many pixels. */
  scaleOf(pixels: number) {
    const last = this.#tooMuch.length - 1;
    return last < 0 ? 1 : Math.min(1, Math.sqrt((this.#tooMuch[last]! * STEPS[last]!) / pixels));
  }

  /** The first second of a film, or after a change of size, is no measure. */
  restart() {
    const now = performance.now();
    this.#badSeconds = 0;
    this.#calmSince = now;
    this.#countFrom(now + SECOND_MS);
  }

  /** Call it for each new frame of a film. `isMissed` says that the one before was never sent. */
  count(isMissed: boolean, pixels: number) {
    const now = performance.now();
    const wasPaused = now - this.#lastAt > SECOND_MS;
    this.#lastAt = now;
    if (wasPaused) this.restart();
    if (now < this.#secondAt) return;
    this.#frames++;
    if (isMissed) this.#missed++;
    if (now - this.#secondAt < SECOND_MS) return;
    this.#badSeconds = this.#missed >= MOST_MISSED * this.#frames ? this.#badSeconds + 1 : 0;
    if (!this.#couldTakeMore()) this.#calmSince = now;
    this.#countFrom(now);
    if (this.#badSeconds >= BAD_SECONDS && this.#tooMuch.length < STEPS.length) this.#shrink(now, pixels);
    else if (now - this.#calmSince >= CALM_MS && now - this.#shrunkAt >= this.#waitMs) this.#grow(now);
  }

  /** Call it when the page has drawn a frame, with the time since it was sent. */
  noteDrawn(ms: number, pixels: number) {
    this.#drawn.count++;
    this.#drawn.msPerPixel += ms / pixels;
  }

  #couldTakeMore() {
    const larger = this.#tooMuch.at(-1);
    const { count, msPerPixel } = this.#drawn;
    if (!larger || count === 0 || this.#missed > HARDLY_MISSED * this.#frames) return false;
    return (larger * msPerPixel) / count <= QUICK_MS;
  }

  #countFrom(at: number) {
    this.#secondAt = at;
    this.#frames = 0;
    this.#missed = 0;
    this.#drawn = { count: 0, msPerPixel: 0 };
  }

  #shrink(now: number, pixels: number) {
    const isSoon = now - this.#grownAt < PROVED_MS;
    this.#waitMs = isSoon ? Math.min(2 * this.#waitMs, LONGEST_WAIT_MS) : CALM_MS;
    this.#shrunkAt = now;
    this.#tooMuch.push(pixels);
    this.#change();
  }

  #grow(now: number) {
    this.#grownAt = now;
    this.#tooMuch.pop();
    this.#change();
  }

  #change() {
    this.restart();
    this.onChange();
  }
}
