/** Short enough to go unnoticed on a device that is five times slower. */
const SLICE_MS = 8;
const ITEMS_BETWEEN_RESTS = 32;

/** For long work that cannot move to a worker: `await slices.rest()` regularly to let the page respond. */
export class TimeSlices {
  /** The first rest is never left out: the task that begins the work has often taken its time already. */
  #endsAt = 0;

  constructor(private readonly sliceMs = SLICE_MS) {}

  async rest() {
    if (performance.now() < this.#endsAt) return;
    await nextTask();
    this.#endsAt = performance.now() + this.sliceMs;
  }

  /** Visits every item, and lets the page respond meanwhile. */
  async forEach<Item>(items: readonly Item[], visit: (item: Item, at: number) => void) {
    for (const [at, item] of items.entries()) {
      visit(item, at);
      if (at % ITEMS_BETWEEN_RESTS === 0) await this.rest();
    }
  }
}

/** Work that yields wherever it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

/** Does the work bit by bit, so that the page responds meanwhile. */
export async function doInSlices<Result>(work: SlicedWork<Result>) {
  const slices = new TimeSlices();
  for (let step = work.next(); ; step = work.next()) {
    if (step.done) return step.value;
    await slices.rest();
  }
}

/** Does the same work without an interruption. */
export function doAtOnce<Result>(work: SlicedWork<Result>) {
  for (let step = work.next(); ; step = work.next()) if (step.done) return step.value;
}

/** Browsers let timers wait for at least 4 ms, which would add half to the time of the work. */
const nextTask = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
