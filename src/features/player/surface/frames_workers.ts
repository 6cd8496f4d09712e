import { pictureSize } from '#platform/contract.ts';
import type { FramesRequest } from './frames.worker.ts';

/** A canvas and the worker that draws on it. */
export interface DrawnCanvas {
  canvas: HTMLCanvasElement;
  worker: Worker;
}

const USUAL_FILM = { width: 1920, height: 1080 };

function start(): DrawnCanvas {
  const worker = new Worker(new URL('./frames.worker.ts', import.meta.url), { type: 'module' });
  // Made here and not by React: a canvas can be given to a worker only once, and an element can be mounted twice.
  const canvas = document.createElement('canvas');
  // The size of the frames to come, in most cases.
  const [width, height] = [innerWidth * devicePixelRatio, innerHeight * devicePixelRatio];
  const shown = pictureSize(USUAL_FILM, { width, height, fit: 'contain' });
  canvas.width = Math.round(Math.min(shown.width, USUAL_FILM.width));
  canvas.height = Math.round(Math.min(shown.height, USUAL_FILM.height));
  const drawn = canvas.transferControlToOffscreen();
  worker.postMessage({ canvas: drawn } satisfies FramesRequest, [drawn]);
  return { canvas, worker };
}

/** Starts a drawing worker ahead of time, because starting one takes as long as opening a channel. */
export class FramesWorkers {
  #ready: DrawnCanvas | null = null;

  prepare() {
    // jsdom has no workers.
    if ('Worker' in globalThis) this.#ready ??= start();
  }

  take() {
    const drawn = this.#ready ?? start();
    this.#ready = null;
    return drawn;
  }
}
