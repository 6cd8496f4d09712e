import type { SlicedWork } from '#core/time_slices.ts';

/** A number that somebody keeps, and what it stands for. Providers give their numbers away. */
export interface KeptNumber {
  readonly id: number;
  /** As the list names it: for titles the provider's own name. */
  readonly name: string;
  readonly tmdbId?: number | null | undefined;
  /** Of a channel. */
  readonly formerNames?: readonly string[] | undefined;
}

/**
 * The numbers that no longer stand for what they did, each with the thing's present one. Null if another thing has the
 * number and this one is gone. What is found nowhere keeps its number: providers take entries out for a while.
 */
export type MovedNumbers = ReadonlyMap<number, number | null>;

/** Somebody who keeps numbers of a list. */
export interface NumberKeeper {
  /** Called while the former list is still shown, so `keptNumber` tells what its numbers stand for. */
  readonly kept: () => readonly KeptNumber[];
  /** Called when the new list is there, before any screen hears of it. */
  readonly onMoved: (moved: MovedNumbers) => void;
}

interface NumberedList<Item> {
  idsOf(item: Item): readonly number[];
  /** What the list calls a number of the item. */
  nameOf(item: Item, id: number): string;
  isStill(kept: KeptNumber, item: Item): boolean;
}

const ITEMS_IN_A_STEP = 50;

/**
 * Compares only what is kept, which are a few hundred numbers. If some fail, one pass through `searched` looks for
 * their names: 25 ms for 40,000 titles.
 */
export function* findMoved<Item>(
  kept: readonly KeptNumber[],
  searched: readonly Item[],
  list: NumberedList<Item>,
  itemById: (id: number) => Item | null | undefined,
): SlicedWork<MovedNumbers> {
  const moved = new Map<number, number | null>();
  const taken = new Set<number>();
  const lost = new Map<string, KeptNumber[]>();
  for (const each of kept) {
    yield;
    const held = itemById(each.id);
    if (held && list.isStill(each, held)) {
      // Otherwise another version may have the number now.
      if (list.nameOf(held, each.id) === each.name) {
        taken.add(each.id);
        continue;
      }
    } else if (held) moved.set(each.id, null);
    lost.set(each.name, [...(lost.get(each.name) ?? []), each]);
  }
  if (lost.size === 0) return moved;
  for (const [at, item] of searched.entries()) {
    if (at % ITEMS_IN_A_STEP === 0) yield;
    for (const id of list.idsOf(item)) {
      const wanted = lost.get(list.nameOf(item, id));
      const found = wanted?.find((each) => list.isStill(each, item));
      if (!found || taken.has(id)) continue;
      moved.set(found.id, id);
      taken.add(id);
      wanted!.splice(wanted!.indexOf(found), 1);
    }
  }
  return moved;
}
