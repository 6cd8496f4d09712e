import { useRef } from 'react';

/**
 * Keeps the order of what is on screen while more arrives: what is new follows behind it, and what is gone leaves.
 * Another `choice` begins a new order, such as what the viewer has typed or the order that they have chosen. It has to
 * change together with the items that belong to it.
 */
export function useKeptOrder<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => string,
  choice: unknown,
): readonly Item[] {
  const last = useRef({ items, choice, shown: items });
  const { current } = last;
  if (items !== current.items || choice !== current.choice) {
    const isGrowing = choice === current.choice;
    last.current = { items, choice, shown: isGrowing ? inKeptOrder(current.shown, items, keyOf) : items };
  }
  return last.current.shown;
}

/** The items in the order of `shown`, then those that are not in there. */
function inKeptOrder<Item>(
  shown: readonly Item[],
  items: readonly Item[],
  keyOf: (item: Item) => string,
): readonly Item[] {
  const left = new Map(items.map((item) => [keyOf(item), item]));
  const kept = shown.flatMap((former) => {
    const key = keyOf(former);
    const item = left.get(key);
    left.delete(key);
    return item === undefined ? [] : [item];
  });
  return [...kept, ...left.values()];
}
