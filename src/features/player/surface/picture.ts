import { type PictureFit, pictureSize } from '#platform/contract.ts';
import type { MediaPlayer } from '#platform/platform.ts';
import type { FramesReport, FramesRequest } from './frames.worker.ts';
import { FramesWorkers, framesAddress, nextTurn } from './frames_workers.ts';

/** In CSS pixels, from the corner of the surface. A picture that covers the surface reaches beyond it. */
export interface PictureRectangle {
  left: number;
  top: number;
  width: number;
  height: number;
}
export interface PictureStyle {
  fit: PictureFit;
  /** Below 1 the picture is drawn smaller than it is shown, which slower devices need. */
  renderScale: number;
}

/** Draws the frames of one player at a time inside an element, in a worker. */
export class Picture {
  readonly #onPicture: (rectangle: PictureRectangle | null) => void;
  readonly #canvas: HTMLCanvasElement;
  readonly #worker: Promise<Worker>;
  readonly #sizes: ResizeObserver;
  #player: Pick<MediaPlayer, 'frames' | 'resize'> | null = null;
  #style: PictureStyle = { fit: 'contain', renderScale: 1 };
  #film: FramesReport = null;
  #size = { width: 0, height: 0 };
  #deviceSize = { width: 0, height: 0 };
  #reported = 'null';

  constructor(
    surface: HTMLElement,
    onPicture: (rectangle: PictureRectangle | null) => void,
    workers = new FramesWorkers(),
  ) {
    this.#onPicture = onPicture;
    const { canvas, worker } = workers.take();
    this.#canvas = canvas;
    this.#worker = worker;
    surface.append(canvas);
    canvas.style.position = 'absolute';
    void worker.then((started) => {
      started.onmessage = ({ data }: MessageEvent<FramesReport>) => {
        this.#film = data;
        this.#place();
      };
    });
    // Use the observer of the surface's own window, which keeps running while the main window is hidden.
    const { ResizeObserver } = surface.ownerDocument.defaultView as typeof globalThis & Window;
    this.#sizes = new ResizeObserver((entries) => this.#measure(entries));
    this.#sizes.observe(surface, { box: 'device-pixel-content-box' });
  }

  async show(player: Pick<MediaPlayer, 'frames' | 'resize'> | null) {
    this.#player = player;
    this.#requestSize();
    const turn = nextTurn();
    // The engine reports this failure.
    const frames = await player?.frames.catch(() => null);
    if (player !== this.#player) return;
    const address = frames ? framesAddress(frames, turn) : null;
    const worker = await this.#worker;
    if (player === this.#player) worker.postMessage({ address } satisfies FramesRequest);
  }

  setStyle(style: PictureStyle) {
    if (style.fit === this.#style.fit && style.renderScale === this.#style.renderScale) return;
    this.#style = style;
    this.#requestSize();
    this.#place();
  }

  dispose() {
    this.#sizes.disconnect();
    void this.#worker.then((worker) => worker.terminate());
    this.#canvas.remove();
  }

  #measure(entries: ResizeObserverEntry[]) {
    const { contentRect, devicePixelContentBoxSize } = entries.at(-1)!;
    const [device] = devicePixelContentBoxSize;
    this.#size = { width: contentRect.width, height: contentRect.height };
    this.#deviceSize = { width: device?.inlineSize ?? 0, height: device?.blockSize ?? 0 };
    this.#requestSize();
    this.#place();
  }

  /** Requests frames in the size that is shown. */
  #requestSize() {
    const { width, height } = this.#deviceSize;
    if (!this.#player || !width || !height) return;
    const { fit, renderScale } = this.#style;
    const box = { width: width * renderScale, height: height * renderScale, fit };
    // A player that has just been closed needs no size.
    this.#player.resize(box).catch(() => {});
  }

  #place() {
    const rectangle = this.#film && this.#size.width > 0 ? this.#rectangleOf(this.#film) : null;
    const { left, top, width, height } = rectangle ?? { left: 0, top: 0, width: 0, height: 0 };
    Object.assign(this.#canvas.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
    const text = JSON.stringify(rectangle);
    if (text === this.#reported) return;
    this.#reported = text;
    this.#onPicture(rectangle);
  }

  #rectangleOf(film: NonNullable<FramesReport>): PictureRectangle {
    const { width, height } = pictureSize(film, { ...this.#size, fit: this.#style.fit });
    return {
      left: (this.#size.width - width) / 2,
      top: (this.#size.height - height) / 2,
      width,
      height,
    };
  }
}
