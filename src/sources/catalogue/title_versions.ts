import { groupTitleRows } from '../../text/grouping_keys.ts';
import { byTitleRank } from '../../text/quality_labels.ts';
import { yearTextOf } from '../../text/title_years.ts';
import type { SeriesItem, VodMovie } from './records.ts';

type Title = VodMovie | SeriesItem;

/** A film or series as a provider lists it: once for each quality and backup. */
export interface TitleVersions<Item> {
  /** In the order of the list. */
  listed: readonly Item[];
  /** The best one first. */
  versions: readonly Item[];
}

/** Takes items of one version each, and joins those of the same title in the place of the first one. */
export function joinTitles<Item extends Title>(
  listed: readonly Item[],
  titleKeyOf: (item: Item) => string,
  idOf: (item: Item) => number,
  join: (title: TitleVersions<Item>) => Item,
): Item[] {
  const titles = groupTitleRows(listed.map(titleKeyOf), (place) => ({
    year: yearTextOf(listed[place]!.rawName),
    tmdbId: listed[place]!.tmdbId,
  }));
  return titles.map((places) => {
    if (typeof places === 'number') return listed[places]!;
    const items = places.map((place) => listed[place]!);
    return join({ listed: items, versions: bestFirst(items, idOf) });
  });
}

function bestFirst<Item extends Title>(items: readonly Item[], idOf: (item: Item) => number) {
  const versions = new Map<number, Item>();
  // A stream that stands in several categories is one version all the same.
  for (const item of items) if (!versions.has(idOf(item))) versions.set(idOf(item), item);
  return [...versions.values()].sort((a, b) => byTitleRank(a.resolutions[0]!, b.resolutions[0]!));
}

/** What the best version does not tell, the first one that does. */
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

export function categoryIdsOf(items: readonly Title[]) {
  const ids = new Set<string>();
  for (const { categoryId } of items) if (categoryId !== null) ids.add(categoryId);
  return [...ids];
}

/** Null when nobody rated it. */
export const highestRatingOf = (items: readonly Title[]) =>
  Math.max(...items.map(({ rating }) => rating ?? 0)) || null;
