import { byTitleRank, type NamedVersion } from '#text/quality_labels.ts';

/** A film or series as a provider lists it: once for each quality and backup. */
export interface TitleVersions<Item> {
  /** In the order of the list. */
  listed: readonly Item[];
  /** The best one first. */
  versions: readonly Item[];
}

export function bestFirst<Item extends { readonly id: number }>(
  items: readonly Item[],
  versionOf: (item: Item) => NamedVersion,
) {
  const versions = new Map<number, Item>();
  // A stream listed in several categories is still one version.
  for (const item of items) if (!versions.has(item.id)) versions.set(item.id, item);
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
  readonly id: number;
  readonly categoryIds: readonly string[];
}

/** The categories of all rows, without repetitions. */
export function joinCategories(rows: readonly Pick<Listed, 'categoryIds'>[]): readonly string[] {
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
) {
  if (ofTitle.length < 2) return () => undefined;
  const byId = new Map<number, readonly string[]>();
  if (listed.length > versions.length)
    for (const row of listed) {
      const known = byId.get(row.id);
      byId.set(row.id, known ? joinCategories([{ categoryIds: known }, row]) : row.categoryIds);
    }
  return (version: Item) => {
    const categoryIds = byId.get(version.id) ?? version.categoryIds;
    return categoryIds.length === ofTitle.length ? undefined : categoryIds;
  };
}

/** Null when nobody rated it. */
export const highestRatingOf = (items: readonly { rating: number | null }[]) =>
  Math.max(...items.map(({ rating }) => rating ?? 0)) || null;
