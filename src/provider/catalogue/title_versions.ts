import { byTitleRank, type NamedVersion } from '#text/quality_labels.ts';

/** A film or series as a provider lists it: once for each quality and backup. */
export interface TitleVersions<Item> {
  /** In the order of the list. */
  listed: readonly Item[];
  /** The best one first. */
  versions: readonly Item[];
}

export function bestFirst<Item>(
  items: readonly Item[],
  idOf: (item: Item) => number,
  versionOf: (item: Item) => NamedVersion,
) {
  const versions = new Map<number, Item>();
  // A stream listed in several categories is still one version.
  for (const item of items) if (!versions.has(idOf(item))) versions.set(idOf(item), item);
  return [...versions.values()].sort((a, b) => byTitleRank(versionOf(a), versionOf(b)));
}

/** Returns the best version's value, or else that of the first version that has one. */
export const factOf = <Item, Fact>(
  { listed, versions }: TitleVersions<Item>,
  read: (item: Item) => Fact | null,
) => read(versions[0]!) ?? firstFactOf(listed, read);

export function firstFactOf<Item, Fact>(items: readonly Item[], read: (item: Item) => Fact | null) {
  for (const item of items) {
    const fact = read(item);
    if (fact !== null) return fact;
  }
  return null;
}

export function categoryIdsOf(items: readonly { categoryId: string | null }[]) {
  const ids = new Set<string>();
  for (const { categoryId } of items) if (categoryId !== null) ids.add(categoryId);
  return [...ids];
}

/** Null when nobody rated it. */
export const highestRatingOf = (items: readonly { rating: number | null }[]) =>
  Math.max(...items.map(({ rating }) => rating ?? 0)) || null;
