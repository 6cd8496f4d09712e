import { createLog } from '#core/log.ts';

const log = createLog('CatalogueLoadGate');

interface Waiting {
  readonly isBackground: boolean;
  start(): void;
}

/**
 * Televisions fetch one list at a time, because they lack the memory and bandwidth for three. Other devices
 * queue only their background refreshes. Refreshes come after the lists that somebody waits for.
 */
export class CatalogueLoadGate {
  readonly #waiting: Waiting[] = [];
  #isBusy = false;

  constructor(private readonly isTvDevice: boolean) {}

  async runCatalogueLoadGate<Result>(
    load: () => Promise<Result>,
    label: string,
    { isBackground = false } = {},
  ): Promise<Result> {
    if (!this.isTvDevice && !isBackground) return load();
    if (this.#isBusy) {
      log(`${label} waits (${this.#waiting.length + 1} in the queue)`);
      await new Promise<void>((start) => this.#add({ isBackground, start }));
    }
    this.#isBusy = true;
    try {
      return await load();
    } finally {
      const next = this.#waiting.shift();
      if (next) next.start();
      else this.#isBusy = false;
    }
  }

  #add(waiting: Waiting) {
    const firstRefresh = this.#waiting.findIndex(({ isBackground }) => isBackground);
    const at = waiting.isBackground || firstRefresh < 0 ? this.#waiting.length : firstRefresh;
    this.#waiting.splice(at, 0, waiting);
  }
}
