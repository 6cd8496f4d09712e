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

interface Listed {
  readonly categoryIds: readonly string[];
}

/** The categories of all rows, without repetitions. */
export function joinCategories(rows: readonly Listed[]): readonly string[] {
  const ids = new Set<string>();
  for (const { categoryIds } of rows) for (const id of categoryIds) ids.add(id);
  return [...ids];
}

/**
 * Returns a function that tells the categories of a version: those of all rows with its id. It returns nothing
 * when these are all of the title's.
 */
export function ownCategories<Item extends Listed>(
  { listed, versions }: TitleVersions<Item>,
  ofTitle: readonly string[],
  idOf: (item: Item) => number,
) {
  if (ofTitle.length < 2) return () => undefined;
  const byId = new Map<number, readonly string[]>();
  if (listed.length > versions.length)
    for (const row of listed) {
      const known = byId.get(idOf(row));
      byId.set(idOf(row), known ? joinCategories([{ categoryIds: known }, row]) : row.categoryIds);
    }
  return (version: Item) => {
    const categoryIds = byId.get(idOf(version)) ?? version.categoryIds;
    return categoryIds.length === ofTitle.length ? undefined : categoryIds;
  };
}

/** Null when nobody rated it. */
export const highestRatingOf = (items: readonly { rating: number | null }[]) =>
  Math.max(...items.map(({ rating }) => rating ?? 0)) || null;
