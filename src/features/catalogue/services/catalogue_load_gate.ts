import { createLog } from '#core/log.ts';

const log = createLog('CatalogueLoadGate');

/**
 * Televisions fetch one list at a time, because they lack the memory and bandwidth for three. Other devices queue only
 * their background refreshes.
 */
export class CatalogueLoadGate {
  #tail: Promise<unknown> = Promise.resolve();
  #queued = 0;

  constructor(private readonly isTvDevice: boolean) {}

  async runCatalogueLoadGate<Result>(
    load: () => Promise<Result>,
    label: string,
    { isBackground = false } = {},
  ): Promise<Result> {
    if (!this.isTvDevice && !isBackground) return load();
    if (++this.#queued > 1) log(`${label} waits (${this.#queued} in the queue)`);
    const result = this.#tail.then(load).finally(() => {
      this.#queued--;
    });
    // The caller handles the failure. The queue only needs to continue.
    this.#tail = result.catch(() => {});
    return result;
  }
}
