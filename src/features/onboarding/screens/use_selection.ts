import { useState } from 'react';

/** Holds the picked items themselves, so that a pick survives the list that it came from. */
export function useSelection<Item>(
  idOf: (item: Item) => string | number | null,
  most: number,
  initial: readonly Item[] = [],
) {
  const [picked, setPicked] = useState(initial);
  return {
    picked,
    isPicked: (item: Item) => picked.some((each) => idOf(each) === idOf(item)),
    /** Ignores an item without an id, and a pick beyond the limit. */
    toggle: (item: Item) =>
      setPicked((before) => {
        const others = before.filter((each) => idOf(each) !== idOf(item));
        if (others.length < before.length) return others;
        return idOf(item) && before.length < most ? [...before, item] : before;
      }),
  };
}
