/** Items whose key is not listed follow the others, in their present order. */
export function orderedBy<Item, Key>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  keys: readonly Key[],
) {
  const ranks = new Map(keys.map((key, rank) => [key, rank]));
  const rankOf = (item: Item) => ranks.get(keyOf(item)) ?? keys.length;
  return items.toSorted((a, b) => rankOf(a) - rankOf(b));
}
