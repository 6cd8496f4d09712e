const start = () => new Worker(new URL('./frames.worker.ts', import.meta.url), { type: 'module' });

/** Starts a drawing worker ahead of time, because starting one takes as long as opening a channel. */
export class FramesWorkers {
  #ready: Worker | null = null;

  prepare() {
    // jsdom has no workers.
    if ('Worker' in globalThis) this.#ready ??= start();
  }

  take() {
    const worker = this.#ready ?? start();
    this.#ready = null;
    return worker;
  }
}
