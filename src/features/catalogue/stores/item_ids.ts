import { TimeSlices } from '#core/time_slices.ts';

/** Maps every id of an item to it. When two items share an id, the first in the list wins. */
export type ItemsById<Item> = ReadonlyMap<number, Item>;
type IdsOf<Item> = (item: Item) => readonly number[];

const ITEMS_BETWEEN_RESTS = 500;

export async function indexIds<Item>(items: readonly Item[], idsOf: IdsOf<Item>): Promise<ItemsById<Item>> {
  const byId = new Map<number, Item>();
  const slices = new TimeSlices();
  for (let from = 0; from < items.length; from += ITEMS_BETWEEN_RESTS) {
    addIds(byId, items.slice(from, from + ITEMS_BETWEEN_RESTS), idsOf);
    await slices.rest();
  }
  return byId;
}

export function addIds<Item>(byId: Map<number, Item>, items: readonly Item[], idsOf: IdsOf<Item>) {
  for (const item of items) for (const id of idsOf(item)) if (!byId.has(id)) byId.set(id, item);
}
