import type { ItemKey } from '../focus/virtual_list_focus.ts';

/** React takes each key only once, but lists from outside may name the same thing twice. */
export function uniqueKeys(keyOf: ItemKey): ItemKey {
  const taken = new Set<string>();
  return (index) => {
    const key = keyOf(index);
    const isFirst = !taken.has(key);
    taken.add(key);
    return isFirst ? key : `${key} ${index}`;
  };
}
