const start = () => new Worker(new URL('./frames.worker.ts', import.meta.url), { type: 'module' });

/** Workers that draw frames. One takes as long to start as a channel to open, so it can be made before. */
export class FramesWorkers {
  #ready: Worker | null = null;

  prepare() {
    // The simulated pages of unit tests have none.
    if ('Worker' in globalThis) this.#ready ??= start();
  }

  take() {
    const worker = this.#ready ?? start();
    this.#ready = null;
    return worker;
  }
}
