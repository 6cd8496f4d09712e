import { useRef } from 'react';
import type { SeenItems } from './seen_items.ts';

interface KeptOrderOptions<Item> {
  keyOf: (item: Item) => string;
  /**
   * Another choice begins a new order, such as what the viewer has typed or the order that they have chosen. It has to
   * change together with the items that belong to it.
   */
  choice: unknown;
  /** The keys of what else may stand for an item's title by now. The one on screen stays in its place. */
  copyKeysOf?: (item: Item) => readonly string[];
  /** Whether an item stays although the list has it no longer, as when it holds only the best ones. */
  keeps?: (item: Item) => boolean;
  /** Only what the viewer has seen stays in its place, and the rest is in order. Without it, all stays. */
  seen?: SeenItems | undefined;
}

/**
 * Keeps the order of what is on screen while more arrives: what is new follows behind it, and what is gone leaves.
 */
export function useKeptOrder<Item>(items: readonly Item[], options: KeptOrderOptions<Item>): readonly Item[] {
  const { choice } = options;
  const last = useRef({ items, choice, shown: items });
  const { current } = last;
  if (items !== current.items || choice !== current.choice) {
    const isGrowing = choice === current.choice;
    if (!isGrowing) options.seen?.reset();
    last.current = { items, choice, shown: isGrowing ? inKeptOrder(current.shown, items, options) : items };
  }
  return last.current.shown;
}

/** The items in the order of `shown`, then those that are not in there. */
function inKeptOrder<Item>(
  shown: readonly Item[],
  items: readonly Item[],
  { keyOf, copyKeysOf, keeps, seen }: KeptOrderOptions<Item>,
): readonly Item[] {
  const left = new Map(items.map((item) => [keyOf(item), item]));
  const kept = (seen ? shown.slice(0, seen.count) : shown).flatMap((former) => {
    const key = keyOf(former);
    const item = left.get(key);
    if (item !== undefined) {
      left.delete(key);
      return [item];
    }
    const copy = copyKeysOf?.(former).find((other) => left.has(other));
    if (copy !== undefined) left.delete(copy);
    return copy !== undefined || keeps?.(former) ? [former] : [];
  });
  return [...kept, ...left.values()];
}
