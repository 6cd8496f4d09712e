import { SecondChances } from './second_chances.ts';

const SECOND_MS = 1000;
const MOST_MISSED = 0.25;
const BAD_SECONDS = 3;
/** Two thirds of the width and height, then half of the full ones. */
const STEPS = [4 / 9, 9 / 16];

/**
 * Makes frames smaller when the page cannot take all of them. A browser may pass each frame through its main
 * process into new memory, which takes longer than drawing it.
 */
export class FrameLimit {
  #mostPixels = Number.POSITIVE_INFINITY;
  #step = 0;
  #lastAt = Number.NEGATIVE_INFINITY;
  /** The second that is counted. It may lie in the future. */
  #secondAt = 0;
  #frames = 0;
  #missed = 0;
  #badSeconds = 0;
  readonly #chances = new SecondChances(() => {
    this.#step = 0;
    this.#change(Number.POSITIVE_INFINITY);
  });

  constructor(private readonly onChange: () => void) {}

  /** What is left of the width and height of a frame with so many pixels. */
  scaleOf(pixels: number) {
    return Math.min(1, Math.sqrt(this.#mostPixels / pixels));
  }

  /** The first second of a film, or after a change of size, is no measure. */
  restart() {
    this.#secondAt = performance.now() + SECOND_MS;
    this.#frames = 0;
    this.#missed = 0;
    this.#badSeconds = 0;
  }

  /** Call it for each new frame of a film. It is missed if all memory for frames is still on its way to the page. */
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
    this.#secondAt = now;
    this.#frames = 0;
    this.#missed = 0;
    const share = STEPS[this.#step];
    if (this.#badSeconds < BAD_SECONDS || !share) return;
    if (this.#step === 0) this.#chances.failed();
    this.#step++;
    this.#change(pixels * share);
  }

  close() {
    this.#chances.reset();
  }

  #change(mostPixels: number) {
    this.#mostPixels = mostPixels;
    this.restart();
    this.onChange();
  }
}
