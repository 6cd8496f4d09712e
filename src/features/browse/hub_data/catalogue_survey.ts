import { DAY_MS } from '#core/days.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { CatalogueTitle, TitleQuery } from '#features/catalogue';
import type { ArtworkUrls } from '#features/metadata';
import type { PlatformCatalogue, PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { timestampOf } from '../data/title_orders.ts';
import { Highest } from './highest.ts';
import type { HubEntry, HubTitles } from './hub.ts';
import { matchedEntry } from './hub_entries.ts';
import { addPlatformCategories, type PlatformEntries, platformOrder } from './platform_entries.ts';

const MOST_RECENT_FILMS = 400;
const NEW_EPISODE_MS = 7 * DAY_MS;

export interface SurveyInput {
  readonly titles: HubTitles;
  readonly catalogue: PlatformCatalogue | null;
  /** What the titles of `catalogue` are called in other languages, by TMDB id. */
  readonly translations: ReadonlyMap<number, TitleQuery['translations']>;
  readonly artworkUrls: Pick<ArtworkUrls, 'tmdb'>;
}

/** What film data knows of a list, and what is new in it. */
export interface CatalogueSurvey extends PlatformEntries {
  /** Null when the platform catalogue was still missing. */
  readonly catalogue: PlatformCatalogue | null;
  /** Per platform, the titles that the platform catalogue lists. */
  readonly listed: ReadonlyMap<PlatformKey, readonly HubEntry[]>;
  /** Every listed title once, the most popular first. */
  readonly popular: readonly HubEntry[];
  readonly short: readonly HubEntry[];
  /** The films added last, or the series that changed within a week; newest first. */
  readonly recent: readonly CatalogueTitle[];
}

/** Works in time slices, because it walks every title of the playlist. */
export async function surveyCatalogue(input: SurveyInput): Promise<CatalogueSurvey> {
  const { titles, catalogue, translations, artworkUrls } = input;
  const slices = new TimeSlices();
  /** The first platform that lists a title. */
  const claims = new Map<CatalogueTitle, HubEntry>();

  const matchAll = async (wanted: readonly PlatformCatalogueItem[], platform: PlatformKey | null) => {
    const entries = new Map<CatalogueTitle, HubEntry>();
    await slices.forEach(wanted, (item) => {
      const title = titles.tileFor({ ...item, translations: translations.get(item.tmdbId) });
      if (!title || entries.has(title) || titles.isForAdults(title)) return;
      const entry = matchedEntry(artworkUrls, title, item, claims.get(title)?.platform ?? platform);
      entries.set(title, entry);
      if (platform && !claims.has(title)) claims.set(title, entry);
    });
    return [...entries.values()];
  };

  const listed = new Map<PlatformKey, HubEntry[]>();
  for (const platform of platformOrder(titles.kind)) {
    const wanted = catalogue?.platforms.get(platform);
    if (wanted) listed.set(platform, await matchAll(wanted, platform));
  }
  return {
    ...(await addPlatformCategories(titles, slices, listed)),
    catalogue,
    listed,
    popular: [...claims.values()].sort((a, b) => b.catalogueItem!.popularity - a.catalogueItem!.popularity),
    short: await matchAll(catalogue?.short ?? [], null),
    recent: await recentTitles(input, slices),
  };
}

async function recentTitles({ titles }: SurveyInput, slices: TimeSlices) {
  const isSeries = titles.kind === 'series';
  const recent = new Highest<CatalogueTitle>(isSeries ? Number.POSITIVE_INFINITY : MOST_RECENT_FILMS);
  const changedSince = isSeries ? (Date.now() - NEW_EPISODE_MS) / 1000 : 1;
  await slices.forEach(titles.tiles(), (title) => {
    const addedAt = timestampOf(title);
    if (addedAt >= changedSince && recent.admits(addedAt) && titles.mayLead(title))
      recent.add(title, addedAt);
  });
  return recent.items;
}
