import type { SlicedWork } from '#core/time_slices.ts';

type IdsOf<Item> = (item: Item) => readonly number[];

/** Few, because each of the first ones writes to new memory, which can take 20 µs. */
const ITEMS_IN_A_STEP = 50;

/**
 * Finds an item of a list by any of its ids. When two items share an id, the first in the list wins. Typed
 * arrays take a fifth of the time and half the memory of a `Map`, and this is made before a list is shown.
 */
export class ItemIds<Item> {
  #ids: Float64Array;
  /** Beside each id, the place of its item plus 1; 0 where no id stands. */
  #places: Int32Array;
  #count = 0;
  /** Odd and random, so that no list can force collisions. */
  readonly #factor = (Math.random() * 2 ** 32) | 1;

  private constructor(private readonly items: readonly Item[]) {
    const size = 2 ** Math.ceil(Math.log2(2 * items.length + 2));
    this.#ids = new Float64Array(size);
    this.#places = new Int32Array(size);
  }

  static *read<Item>(items: readonly Item[], idsOf: IdsOf<Item>): SlicedWork<ItemIds<Item>> {
    const found = new ItemIds(items);
    for (let at = 0; at < items.length; at++) {
      if (at % ITEMS_IN_A_STEP === 0) yield;
      for (const id of idsOf(items[at]!)) found.#add(id, at + 1);
    }
    return found;
  }

  get(id: number): Item | undefined {
    return this.items[this.placeOf(id)];
  }

  /** The item's place in the list, or -1. */
  placeOf(id: number) {
    return this.#places[this.#slotOf(id)]! - 1;
  }

  #add(id: number, place: number) {
    const slot = this.#slotOf(id);
    if (this.#places[slot] !== 0) return;
    this.#ids[slot] = id;
    this.#places[slot] = place;
    if (++this.#count * 2 > this.#places.length) this.#grow();
  }

  #grow() {
    const [ids, places] = [this.#ids, this.#places];
    this.#ids = new Float64Array(2 * ids.length);
    this.#places = new Int32Array(2 * ids.length);
    for (let at = 0; at < ids.length; at++) {
      if (places[at] === 0) continue;
      const slot = this.#slotOf(ids[at]!);
      this.#ids[slot] = ids[at]!;
      this.#places[slot] = places[at]!;
    }
  }

  #slotOf(id: number) {
    const [ids, places] = [this.#ids, this.#places];
    const last = places.length - 1;
    let slot = Math.imul(id, this.#factor) >>> Math.clz32(last);
    while (places[slot] !== 0 && ids[slot] !== id) slot = (slot + 1) & last;
    return slot;
  }
}
