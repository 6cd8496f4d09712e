/*
 * Keeps the gesture and animation state behind the picture's zoom, while the visible values live
 * in the page's view and are read from there anew. Pinches, drags and the animated return all
 * write through one merging method, so changing one field leaves the others alone. A gesture runs
 * as begin, updates, end; beginning one stops a running return, whose next frame would otherwise
 * overwrite the fingers' values.
 */
import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import type { AspectMode, ZoomView } from './player_view.ts';

export interface Point {
  readonly x: number;
  readonly y: number;
}
type Held = Pick<ZoomView, 'scale' | 'x' | 'y'>;

const LARGEST = 3;
const HINT_MS = 1200;
const RESET_MS = 260;

/** The zoom, pan and aspect mode of the picture. */
export class VideoZoom implements PlayerPart {
  #size = { width: 0, height: 0 };
  #pinch: (Held & { focus: Point }) | null = null;
  #stopHint = () => {};
  #frame = 0;

  constructor(private readonly page: PlayerScreenState) {}

  get isZoomed() {
    const { scale, x, y } = this.page.view.zoom;
    return scale > 1 || x !== 0 || y !== 0;
  }

  /** Takes the page's size, and pulls back a picture that is now panned too far. */
  setSize(width: number, height: number) {
    // An empty size would make the pan limits zero and push a panned picture back to the middle,
    // so the last real size stays.
    if (!(width > 0 && height > 0)) return;
    this.#size = { width, height };
    const { scale, x, y } = this.page.view.zoom;
    const clamped = this.#clamp({ scale, x, y });
    if (clamped.x !== x || clamped.y !== y) this.#show(clamped);
  }

  beginPinch(focus: Point) {
    this.#stopReset();
    const { scale, x, y } = this.page.view.zoom;
    this.#pinch = { scale, x, y, focus };
    this.#stopHint();
    this.#show({ isHeld: true, hint: { label: null } });
  }

  /** Keeps the point under the fingers in place. */
  updatePinch(focus: Point, gestureScale: number) {
    if (!this.#pinch) return;
    const { scale: from, x, y, focus: start } = this.#pinch;
    const scale = Math.min(LARGEST, Math.max(1, from * gestureScale));
    const [middleX, middleY] = [this.#size.width / 2, this.#size.height / 2];
    // With a width of 1000, a pinch from scale 1 that starts at x 700 and doubles gives 700 - 500
    // - (700 - 500 - 0) * 2 = -200, which leaves the spot at 700.
    const grown = scale / from;
    this.#show(
      this.#clamp({
        scale,
        x: focus.x - middleX - (start.x - middleX - x) * grown,
        y: focus.y - middleY - (start.y - middleY - y) * grown,
      }),
    );
  }

  endPinch() {
    this.#pinch = null;
    this.#release();
  }

  beginDrag() {
    this.#stopReset();
    this.#show({ isHeld: true });
  }

  updateDrag(by: Point) {
    const { scale, x, y } = this.page.view.zoom;
    this.#show(this.#clamp({ scale, x: x + by.x, y: y + by.y }));
  }

  endDrag() {
    this.#release();
  }

  /** Animates back to the whole picture. */
  reset() {
    if (!this.isZoomed) return;
    this.#stopReset();
    const from = this.page.view.zoom;
    this.#showHint(null);
    const startedAt = performance.now();
    const step = (now: number) => {
      // Cubed, so the return starts fast and slows down: after 130 ms 0.125 is left, and scale 3
      // has come down to 1.25. At the end it is exactly 0, which stops the loop.
      const left = (1 - Math.min(1, Math.max(0, now - startedAt) / RESET_MS)) ** 3;
      this.#show({ scale: 1 + (from.scale - 1) * left, x: from.x * left, y: from.y * left });
      if (left > 0) this.#frame = requestAnimationFrame(step);
    };
    this.#frame = requestAnimationFrame(step);
  }

  setAspectMode(mode: AspectMode) {
    const { isLive, services } = this.page;
    this.#snapBack();
    this.page.show({ aspectMode: mode });
    // The television's film menu shows the mode itself.
    if (services.device.isTvDevice && !isLive) return;
    this.#showHint(
      services.texts.t(mode === 'cover' ? 'playerControls.aspectCover' : 'playerControls.aspectFit'),
    );
  }

  beforeOpening() {
    this.#snapBack();
  }

  dispose() {
    this.#stopReset();
  }

  #snapBack() {
    this.#stopReset();
    this.#pinch = null;
    const { isHeld } = this.page.view.zoom;
    if (this.isZoomed || isHeld) this.#show({ scale: 1, x: 0, y: 0, isHeld: false });
  }

  #release() {
    this.#show({ isHeld: false });
    this.#hideHintSoon();
  }

  #showHint(label: string | null) {
    this.#show({ hint: { label } });
    this.#hideHintSoon();
  }

  #hideHintSoon() {
    // Without this, the timer of an earlier hint would remove a newer one too soon.
    this.#stopHint();
    this.#stopHint = this.page.after(HINT_MS, () => this.#show({ hint: null }));
  }

  #stopReset() {
    cancelAnimationFrame(this.#frame);
  }

  #clamp({ scale, x, y }: Held): Held {
    if (scale <= 1) return { scale, x: 0, y: 0 };
    const within = (value: number, side: number) => {
      // Half of what the enlarged picture has beyond the page: at scale 2 and a width of 1000, it
      // may move 500 either way before an edge would show.
      const most = ((scale - 1) * side) / 2;
      return Math.min(most, Math.max(-most, value));
    };
    return { scale, x: within(x, this.#size.width), y: within(y, this.#size.height) };
  }

  #show(change: Partial<ZoomView>) {
    this.page.show({ zoom: { ...this.page.view.zoom, ...change } });
  }
}
