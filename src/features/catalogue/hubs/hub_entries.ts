import type { PlatformCatalogItem } from '#sources/catalogue/platform_catalog.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { cleanDisplayTitle } from '#text/title_keys.ts';
import { parseTitleYear, parseYearLoose } from '#text/title_years.ts';
import { hasNumbersOf, isTmdbId, type TitleLookups, tmdbIdsConflict } from '../matching/title_match.ts';
import { type CatalogueTitle, isSeriesItem, nameOfTitle } from '../providers/title_index.ts';
import { ROW_LENGTH } from '../providers/title_rows.ts';
import { catalogItemKey, type EntryRow, type EntryRowId, type HubEntry } from './hub.ts';

const FEWEST_IN_ROW = 6;
const FEWEST_IN_TOP_10 = 5;

export type TmdbImageAt = (size: 'w342' | 'w1280', path: string) => string | null;

/** The titles of one kind that a hub is built from. */
export interface HubTitles<Title = CatalogueTitle> {
  readonly lookups: TitleLookups<Title>;
  isVisible(item: Title): boolean;
}

interface WantedTitle {
  readonly tmdbId: number | null;
  readonly title: string;
  readonly titleKey: string;
  readonly originalTitleKey?: string;
  readonly year?: number | null;
}

/** Returns the visible title of the playlist. Unlike `findTitleMatch`, it accepts any year when none is wanted. */
export function matchCatalogTitle<Title extends CatalogueTitle>(
  titles: HubTitles<Title>,
  wanted: WantedTitle,
) {
  const { tmdbId, title, titleKey, originalTitleKey = '', year = null } = wanted;
  const byId = isTmdbId(tmdbId) ? titles.lookups.byTmdbId(tmdbId) : [];
  if (byId.length > 0) return byId.find((item) => titles.isVisible(item)) ?? null;
  const fits = (item: Title) => {
    if (tmdbIdsConflict(tmdbId, item.tmdbId) || !titles.isVisible(item)) return false;
    return (
      hasNumbersOf(item, title, year) && (year === null || Math.abs(year - (itemYear(item) ?? year)) <= 1)
    );
  };
  const find = (key: string) => titles.lookups.byTitleKey(key).find(fits);
  return find(titleKey) ?? find(originalTitleKey) ?? null;
}

export const itemYear = (item: CatalogueTitle) =>
  parseTitleYear(item.rawName) ?? (isSeriesItem(item) ? parseYearLoose(item.releaseDate) : null);

export const entryDisplayTitle = (item: CatalogueTitle, title: string | undefined) =>
  title?.trim() || cleanDisplayTitle(nameOfTitle(item)) || nameOfTitle(item);

export function buildHubEntry(
  imageAt: TmdbImageAt,
  item: CatalogueTitle,
  catalogueItem: PlatformCatalogItem | null = null,
  platform: PlatformKey | null = null,
): HubEntry {
  const ownPoster = isSeriesItem(item) ? item.cover : item.logo;
  return {
    item,
    tmdbId: catalogueItem?.tmdbId ?? item.tmdbId,
    title: entryDisplayTitle(item, catalogueItem?.title),
    posterUrl: catalogueItem?.posterPath ? imageAt('w342', catalogueItem.posterPath) : ownPoster,
    backdropUrl: catalogueItem?.backdropPath
      ? imageAt('w1280', catalogueItem.backdropPath)
      : item.backdropUrl,
    rating: catalogueItem?.rating || null,
    year: catalogueItem?.year ?? itemYear(item),
    genreIds: catalogueItem?.genreIds ?? [],
    platform,
    isNewEpisode: false,
    catalogueItem,
    rank: null,
  };
}

/** Returns the first entries of distinct titles. */
export function dedupeTake(entries: Iterable<HubEntry>, most = ROW_LENGTH) {
  const taken = new Map<string, HubEntry>();
  for (const entry of entries) {
    if (taken.size === most) break;
    const key = catalogItemKey(entry.item);
    if (!taken.has(key)) taken.set(key, entry);
  }
  return [...taken.values()];
}

/** Returns null when there are too few entries for a row. */
export function makeRow(
  id: EntryRowId,
  entries: readonly HubEntry[],
  { fewest = FEWEST_IN_ROW, ...facts }: Omit<EntryRow, 'id' | 'kind' | 'entries'> & { fewest?: number } = {},
): EntryRow | null {
  const shown = dedupeTake(entries);
  return shown.length < fewest ? null : { id, kind: 'posters', entries: shown, ...facts };
}

/** A row that also says how many entries it was cut from. */
export const countedRow = (
  id: EntryRowId,
  entries: readonly HubEntry[],
  facts: Parameters<typeof makeRow>[2] = {},
) => makeRow(id, entries, { ...facts, total: entries.length });

export function top10Row(id: EntryRowId, entries: readonly HubEntry[]): EntryRow | null {
  const shown = dedupeTake(entries, 10);
  return shown.length < FEWEST_IN_TOP_10 ? null : { id, kind: 'top10', entries: shown };
}

export interface RatingBar {
  readonly minRating: number;
  readonly minVotes: number;
}

export const clearsBar = ({ rating, catalogueItem }: HubEntry, { minRating, minVotes }: RatingBar) =>
  (rating ?? 0) >= minRating && (catalogueItem?.voteCount ?? 0) >= minVotes;

/** Returns the well rated entries, best first. */
export const qualifyingEntries = (entries: readonly HubEntry[], bar: RatingBar) =>
  entries.filter((entry) => clearsBar(entry, bar)).sort((a, b) => b.rating! - a.rating!);
