import { DAY_MS } from '#core/days.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { TitleKind } from '#core/titles.ts';
import {
  type CatalogueTitle,
  categoryIdsOf,
  oneOfEachTitle,
  splitCategoryIds,
  type TitleQuery,
  type Titles,
  withTmdbId,
} from '#features/catalogue';
import type { ArtworkUrls } from '#features/metadata';
import type { PlatformCatalogue, PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { type PlatformKey, platformOfCategoryName } from '#text/platforms.ts';
import type { HubEntry } from './hub.ts';
import { listedEntry, matchedEntry } from './hub_entries.ts';

const MOST_RECENT_FILMS = 400;
const NEW_EPISODE_MS = 7 * DAY_MS;
const ITEMS_BETWEEN_RESTS = 32;

export const platformOrder = (kind: TitleKind): readonly PlatformKey[] =>
  kind === 'series'
    ? ['netflix', 'prime', 'disney', 'apple', 'max', 'paramount', 'canal']
    : ['netflix', 'prime', 'disney', 'max', 'paramount', 'canal', 'apple'];

export interface SurveyInput {
  readonly kind: TitleKind;
  readonly titles: Pick<Titles, 'match' | 'isVisible' | 'copiesOf'>;
  isRowTitle(item: CatalogueTitle): boolean;
  readonly items: readonly CatalogueTitle[];
  readonly visibleCategories: readonly Category[];
  readonly catalogue: PlatformCatalogue | null;
  /** What the titles of `catalogue` are called in other languages, by TMDB id. */
  readonly translations: ReadonlyMap<number, TitleQuery['translations']>;
  readonly artworkUrls: Pick<ArtworkUrls, 'tmdb'>;
  readonly now: number;
}

/** Everything of a hub that depends on the whole list, and so is only computed again when that changes. */
export interface CatalogueSurvey {
  /** Per platform, the titles that the platform catalogue lists. */
  readonly listed: ReadonlyMap<PlatformKey, readonly HubEntry[]>;
  /** The same, followed by the titles of categories that are named after the platform. */
  readonly byPlatform: ReadonlyMap<PlatformKey, readonly HubEntry[]>;
  /** Every listed title once, the most popular first. */
  readonly popular: readonly HubEntry[];
  readonly short: readonly HubEntry[];
  /** The films added last, or the series that changed within a week; newest first. */
  readonly recent: readonly CatalogueTitle[];
  /** The entry of any title, with what the platform catalogue knows of it. */
  entryOf(item: CatalogueTitle): HubEntry;
}

/** Leaves out the entries that have turned out to be a title of the survey since the list was walked. */
export const withoutCopies = (survey: CatalogueSurvey, copies: Titles['copies']): CatalogueSurvey => ({
  ...survey,
  recent: copies.oneOfEachListed(survey.recent),
  byPlatform: new Map(
    [...survey.byPlatform].map(([platform, entries]) => [
      platform,
      oneOfEachTitle(entries, {
        entryOf: ({ entry, tmdbId }) => withTmdbId(entry, tmdbId),
        tmdbIdOf: copies.tmdbIdOf,
        areDistinct: true,
      }),
    ]),
  ),
});

/** Works in time slices, because it walks every title of the playlist. */
export async function surveyCatalogue(input: SurveyInput): Promise<CatalogueSurvey> {
  const { titles, catalogue, translations, artworkUrls } = input;
  const each = slicedLoop();
  const order = platformOrder(input.kind);
  // A title on several platforms is attributed to the first that claims it, listed titles before categories.
  const claims = new Map<CatalogueTitle, HubEntry>();

  const matchAll = async (wanted: readonly PlatformCatalogueItem[], platform: PlatformKey | null) => {
    const entries = new Map<CatalogueTitle, HubEntry>();
    await each(wanted, (catalogueItem) => {
      const names = { translations: translations.get(catalogueItem.tmdbId) };
      const item = titles.match({ ...catalogueItem, ...names })?.entry;
      if (!item || entries.has(item)) return;
      const entry = matchedEntry(artworkUrls, item, catalogueItem, claims.get(item)?.platform ?? platform);
      entries.set(item, entry);
      if (platform && !claims.has(item)) claims.set(item, entry);
    });
    return [...entries.values()];
  };

  const listed = new Map<PlatformKey, HubEntry[]>();
  for (const platform of order) {
    const wanted = catalogue?.platforms.get(platform);
    if (wanted) listed.set(platform, await matchAll(wanted, platform));
  }
  const popular = [...claims.values()].sort(
    (a, b) => b.catalogueItem!.popularity - a.catalogueItem!.popularity,
  );

  const { inCategories, recent } = await walkItems(input, each);
  const byPlatform = new Map<PlatformKey, HubEntry[]>();
  for (const platform of order) {
    const entries = [...(listed.get(platform) ?? [])];
    const present = new Set(entries.map(({ entry: item }) => item));
    await each(inCategories.get(platform) ?? [], (item) => {
      if (present.has(item)) return;
      const entry = claims.get(item) ?? listedEntry(item, platform);
      claims.set(item, entry);
      present.add(item);
      entries.push(entry);
    });
    if (entries.length > 0) byPlatform.set(platform, entries);
  }

  const short = await matchAll(catalogue?.short ?? [], null);
  const entryOf = (item: CatalogueTitle) => claims.get(item) ?? listedEntry(item);
  return { listed, byPlatform, popular, short, recent, entryOf };
}

async function walkItems(
  { titles, isRowTitle, items, visibleCategories, now }: SurveyInput,
  each: SlicedLoop,
) {
  const platformOfCategory = new Map<string, PlatformKey>();
  for (const { id, name } of visibleCategories) {
    const platform = platformOfCategoryName(name);
    for (const one of splitCategoryIds(id))
      if (platform && !platformOfCategory.has(one)) platformOfCategory.set(one, platform);
  }
  const inCategories = new Map<PlatformKey, CatalogueTitle[]>();
  for (const platform of platformOfCategory.values()) inCategories.set(platform, []);

  let recent: CatalogueTitle[] = [];
  const changedSince = (now - NEW_EPISODE_MS) / 1000;
  const keepNewest = () => {
    recent.sort((a, b) => compareTexts(b.addedAt ?? '', a.addedAt ?? ''));
    if (recent[0] && recent[0].kind !== 'series') recent = recent.slice(0, MOST_RECENT_FILMS);
  };
  await each(items, (item) => {
    if (!titles.isVisible(item)) return;
    const category = categoryIdsOf(item).find((id) => platformOfCategory.has(id));
    if (category) inCategories.get(platformOfCategory.get(category)!)!.push(titles.copiesOf(item)[0] ?? item);
    const isRecent = item.kind === 'series' ? Number(item.addedAt) >= changedSince : Boolean(item.addedAt);
    if (!isRecent || !isRowTitle(item)) return;
    // Cutting the films down as they come avoids one long sort of the whole catalogue.
    if (recent.push(item) === 4 * MOST_RECENT_FILMS) keepNewest();
  });
  keepNewest();
  return { inCategories, recent };
}

const compareTexts = (a: string, b: string) => (a < b ? -1 : Number(a > b));

type SlicedLoop = ReturnType<typeof slicedLoop>;
function slicedLoop() {
  const slices = new TimeSlices();
  return async <Item>(items: readonly Item[], visit: (item: Item) => void) => {
    for (let at = 0; at < items.length; at++) {
      visit(items[at]!);
      if (at % ITEMS_BETWEEN_RESTS === 0) await slices.rest();
    }
  };
}
