import { Latest } from '#core/latest.ts';
import { doInSlices } from '#core/time_slices.ts';
import { ItemIds } from './item_ids.ts';

export interface SearchPoolParts<Item> {
  /** Null when the playlist has no such list. */
  fetch: () => Promise<readonly Item[] | null | undefined>;
  idsOf: (item: Item) => readonly number[];
  onLoaded: () => void;
  onFailed: (error: unknown) => void;
}

const NO_ITEMS: readonly never[] = [];

/**
 * The whole list in a light form, for devices that hold only part of it. Empty until it has been requested.
 */
export class SearchPool<Item> {
  #held: { items: readonly Item[]; ids: ItemIds<Item> } | null = null;
  /** False while the held list is that of a former catalogue. */
  #isPresent = false;
  #loading: Promise<void> | null = null;
  readonly #loads = new Latest();

  constructor(private readonly parts: SearchPoolParts<Item>) {}

  get items() {
    return this.#held?.items ?? NO_ITEMS;
  }

  byId(id: number) {
    return this.#held?.ids.get(id) ?? null;
  }

  /** Resolves when the list is there, or when loading it has failed. */
  load(): Promise<void> {
    if (this.#isPresent) return Promise.resolve();
    const loading =
      this.#loading ??
      this.#load().finally(() => {
        if (this.#loading === loading) this.#loading = null;
      });
    this.#loading = loading;
    return loading;
  }

  /** Loads the list again if it has been requested before. The former one stays until then. */
  reload() {
    if (!this.#held) return;
    this.#isPresent = false;
    this.#loading = null;
    void this.load();
  }

  reset() {
    this.#loads.cancel();
    this.#held = null;
    this.#isPresent = false;
    this.#loading = null;
  }

  async #load() {
    const { fetch, idsOf, onLoaded, onFailed } = this.parts;
    const load = this.#loads.next();
    const items = await fetch().catch(onFailed);
    if (!items?.length || !load.isCurrent) return;
    const ids = await doInSlices(ItemIds.read(items, idsOf));
    if (!load.isCurrent) return;
    this.#held = { items, ids };
    this.#isPresent = true;
    onLoaded();
  }
}
