import type { TimeSlices } from '#core/time_slices.ts';
import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, categoryIdsOf } from '#features/catalogue';
import { splitCategoryIds } from '#text/category_merging.ts';
import { type PlatformKey, platformOfCategoryName } from '#text/platforms.ts';
import type { HubEntry, HubTitles } from './hub.ts';
import { listedEntry } from './hub_entries.ts';

export const platformOrder = (kind: TitleKind): readonly PlatformKey[] =>
  kind === 'series'
    ? ['netflix', 'prime', 'disney', 'apple', 'max', 'paramount', 'canal']
    : ['netflix', 'prime', 'disney', 'max', 'paramount', 'canal', 'apple'];

type ByPlatform = ReadonlyMap<PlatformKey, readonly HubEntry[]>;

/** The titles of each platform, and the entry of any title with what is known of it. */
export interface PlatformEntries {
  readonly byPlatform: ByPlatform;
  entryOf(title: CatalogueTitle): HubEntry;
}

/**
 * Adds the titles of categories that are named after a platform to those that film data lists there. A title
 * on several platforms is attributed to the first that claims it, listed titles before categories.
 */
export async function addPlatformCategories(
  titles: HubTitles,
  slices: TimeSlices,
  listed: ByPlatform = new Map(),
): Promise<PlatformEntries> {
  const known = new Map<CatalogueTitle, HubEntry>();
  for (const entry of [...listed.values()].flat()) if (!known.has(entry.entry)) known.set(entry.entry, entry);
  // The platform is required, so that this function cannot be passed to `map`, which would give it the place in the list.
  const entryOn = (title: CatalogueTitle, platform: PlatformKey | null) => {
    const entry = known.get(title) ?? listedEntry(title, platform, titles.posterOf(title));
    known.set(title, entry);
    return entry;
  };

  const inCategories = titlesOfPlatforms(titles);
  const byPlatform = new Map<PlatformKey, HubEntry[]>();
  for (const platform of platformOrder(titles.kind)) {
    const entries = [...(listed.get(platform) ?? [])];
    const present = new Set(entries.map(({ entry }) => entry));
    await slices.forEach(inCategories(platform), (listedTitle) => {
      const title = titles.tileOf(listedTitle);
      if (present.has(title)) return;
      present.add(title);
      entries.push(entryOn(title, platform));
    });
    if (entries.length > 0) byPlatform.set(platform, entries);
  }
  return { byPlatform, entryOf: (title) => entryOn(title, null) };
}

/** A title that is in categories of several platforms belongs to the first. */
function titlesOfPlatforms(titles: HubTitles) {
  const platformOf = new Map<string, PlatformKey>();
  for (const { id, name } of titles.visibleCategories()) {
    const platform = platformOfCategoryName(name);
    if (platform)
      for (const one of splitCategoryIds(id)) if (!platformOf.has(one)) platformOf.set(one, platform);
  }
  return (platform: PlatformKey) => {
    const ids = [...platformOf].flatMap(([id, its]) => (its === platform ? id : []));
    if (ids.length === 0) return [];
    return titles.tiles(ids.join(',')).filter((title) => {
      const first = categoryIdsOf(title).find((id) => platformOf.has(id));
      return first !== undefined && platformOf.get(first) === platform;
    });
  };
}
