import { TimeSlices } from '#core/time_slices.ts';

/** Items by each of their ids; where two share one, the first in the list has it. */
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
