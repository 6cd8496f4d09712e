import { createLog } from '#core/log.ts';

const log = createLog('CatalogLoadGate');

/**
 * Televisions fetch one list after another: they have neither the memory nor the line for three. Other devices do so
 * with what nobody waits for.
 */
export class CatalogLoadGate {
  #tail: Promise<unknown> = Promise.resolve();
  #queued = 0;

  constructor(private readonly isTvDevice: boolean) {}

  async runCatalogLoadGate<Result>(
    load: () => Promise<Result>,
    label: string,
    { isBackground = false } = {},
  ): Promise<Result> {
    if (!this.isTvDevice && !isBackground) return load();
    if (++this.#queued > 1) log(`${label} en attente (${this.#queued} dans la file)`);
    const result = this.#tail.then(load).finally(() => {
      this.#queued--;
    });
    // A load that fails lets the next one start like any other.
    this.#tail = result.catch(() => {});
    return result;
  }
}
