import { pictureSize } from '#platform/contract.ts';
import { whenHostIsKnown } from '#platform/known_host.ts';
import type { Platform } from '#platform/platform.ts';
import type { FramesRequest } from './frames.worker.ts';

/** A canvas and the worker that draws on it, which starts once its code can be loaded. */
export interface DrawnCanvas {
  canvas: HTMLCanvasElement;
  worker: Promise<Worker>;
}

const USUAL_FILM = { width: 1920, height: 1080 };

function start(): DrawnCanvas {
  // Made here and not by React: a canvas can be given to a worker only once, and an
  // element can be mounted twice.
  const canvas = document.createElement('canvas');
  // The size of the frames to come, in most cases.
  const [width, height] = [innerWidth * devicePixelRatio, innerHeight * devicePixelRatio];
  const shown = pictureSize(USUAL_FILM, { width, height, fit: 'contain' });
  canvas.width = Math.round(Math.min(shown.width, USUAL_FILM.width));
  canvas.height = Math.round(Math.min(shown.height, USUAL_FILM.height));
  const drawn = canvas.transferControlToOffscreen();
  const worker = whenHostIsKnown().then(() => {
    const started = new Worker(new URL('./frames.worker.ts', import.meta.url), { type: 'module' });
    started.postMessage({ canvas: drawn } satisfies FramesRequest, [drawn]);
    return started;
  });
  return { canvas, worker };
}

let lastTurn = 0;
/** Returns a higher number with each call. The time would not do, because clocks can be set back. */
export const nextTurn = () => ++lastTurn;

/**
 * The surface with the highest turn gets the frames of a player, in whatever order the requests arrive. A
 * guess has turn 0.
 */
export const framesAddress = (frames: string, turn: number) => `http://${location.hostname}${frames}?${turn}`;

/**
 * Starts a drawing worker ahead of time, because starting one takes as long as opening a channel, and
 * connects it to the player that will probably be next.
 */
export class FramesWorkers {
  #ready: DrawnCanvas | null = null;

  constructor(private readonly platform?: Pick<Platform, 'preparePlayers'>) {}

  prepare() {
    // jsdom has no workers.
    if (this.#ready || !('Worker' in globalThis)) return;
    const drawn = start();
    this.#ready = drawn;
    // If libmpv is missing, the first player that opens reports it.
    this.platform?.preparePlayers().then(
      async (frames) => {
        const worker = await drawn.worker;
        // Once it has been taken, the worker gets the address of its own player.
        if (this.#ready !== drawn) return;
        const address = framesAddress(frames, 0);
        worker.postMessage({ address, isGuess: true } satisfies FramesRequest);
      },
      () => {},
    );
  }

  take() {
    const drawn = this.#ready ?? start();
    this.#ready = null;
    return drawn;
  }
}
