/*
 * Builds hub entries from playlist titles and turns lists of them into rows. An entry starts with
 * what the playlist says, and matchedEntry lays the platform catalogue's data over it. Row
 * functions remove duplicates, cut to length and then check the minimum, so null tells the caller
 * to leave the row out or to try a longer list. Sorting is done on filtered copies, which leaves
 * the shared lists of the survey in their order.
 */
import { hasPicture } from '#core/titles.ts';
import { type CatalogueTitle, itemYear, nameOfTitle, ROW_LENGTH, type Titles } from '#features/catalogue';
import type { ArtworkUrls } from '#features/metadata';
import { catalogueDisplayTitle } from '#features/posters';
import type { PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { picturedFirst } from '../data/title_rows.ts';
import type { EntryRow, EntryRowId, HubEntry } from './hub.ts';

/**
 * Compared after duplicates are gone: seven entries of five titles make no row.
 */
const FEWEST_IN_ROW = 6;
const FEWEST_IN_TOP_10 = 5;

/**
 * A title of nothing but spaces counts as missing.
 */
export const entryDisplayTitle = (entry: CatalogueTitle, title: string) =>
  title.trim() || catalogueDisplayTitle(entry);

/** What the playlist says of its title. The poster can be that of another entry. */
export const listedEntry = (
  entry: CatalogueTitle,
  platform: PlatformKey | null = null,
  posterUrl = entry.posterUrl,
): HubEntry => ({
  entry,
  kind: entry.kind,
  tmdbId: entry.tmdbId,
  title: catalogueDisplayTitle(entry),
  listedName: nameOfTitle(entry),
  posterUrl,
  backdropUrl: entry.backdropUrl,
  rating: null,
  year: itemYear(entry),
  genreIds: [],
  platform,
  isNewEpisode: false,
  catalogueItem: null,
  rank: null,
});

/**
 * The playlist's poster, backdrop and year stay where the catalogue item gives none. A rating of 0
 * becomes null, meaning unrated. The item itself is kept, because clearsBar reads its votes and
 * the survey sorts by its popularity.
 */
export function matchedEntry(
  urls: Pick<ArtworkUrls, 'tmdb'>,
  entry: CatalogueTitle,
  found: PlatformCatalogueItem,
  platform: PlatformKey | null,
): HubEntry {
  const listed = listedEntry(entry, platform);
  return {
    ...listed,
    tmdbId: found.tmdbId,
    title: entryDisplayTitle(entry, found.title),
    posterUrl: urls.tmdb(found.posterPath, 'w342') ?? listed.posterUrl,
    backdropUrl: urls.tmdb(found.backdropPath, 'w1280') ?? listed.backdropUrl,
    rating: found.rating || null,
    year: found.year ?? listed.year,
    genreIds: found.genreIds,
    catalogueItem: found,
  };
}

/** Leaves out entries that have turned out to be the title of an earlier one. */
export const oneOfEach = (titles: Pick<Titles, 'tileOf'>, entries: readonly HubEntry[]) =>
  distinct(entries, ({ entry }) => titles.tileOf(entry));

/** Returns the first entries of distinct titles. */
export const dedupeTake = (entries: readonly HubEntry[], most = ROW_LENGTH) =>
  distinct(entries, ({ entry }) => entry).slice(0, most);

/**
 * Keeps the first entry for each key, in the given order. Keys are compared as objects, so `keyOf`
 * decides what counts as one title: the entry itself, or the tile it belongs to by now.
 */
function distinct(entries: readonly HubEntry[], keyOf: (entry: HubEntry) => CatalogueTitle) {
  const seen = new Set<CatalogueTitle>();
  return entries.filter((entry) => {
    const key = keyOf(entry);
    // `add` returns the set, which is truthy, so a new key is recorded and passes in one step.
    return !seen.has(key) && seen.add(key);
  });
}

/** Returns null when there are too few entries for a row. */
export function makeRow(
  id: EntryRowId,
  entries: readonly HubEntry[],
  { fewest = FEWEST_IN_ROW, ...facts }: Omit<EntryRow, 'id' | 'kind' | 'entries'> & { fewest?: number } = {},
): EntryRow | null {
  // The cut comes before picturedFirst, so a title with a picture beyond ROW_LENGTH does not move
  // into the row.
  const shown = picturedFirst(dedupeTake(entries), hasPicture);
  return shown.length < fewest ? null : { id, kind: 'posters', entries: shown, ...facts };
}

/** A row that also says how many entries it was cut from. */
export const countedRow = (
  id: EntryRowId,
  entries: readonly HubEntry[],
  facts: Parameters<typeof makeRow>[2] = {},
) => makeRow(id, entries, { ...facts, total: entries.length });

export function top10Row(id: EntryRowId, entries: readonly HubEntry[]): EntryRow | null {
  // Four distinct titles give null, on which trendingRow tries again with the popular ones added.
  const shown = dedupeTake(entries, 10);
  return shown.length < FEWEST_IN_TOP_10 ? null : { id, kind: 'top10', entries: shown };
}

export interface RatingBar {
  readonly minRating: number;
  readonly minVotes: number;
}

/**
 * A missing rating or vote count is taken as 0 and fails a limit above 0. The sort in
 * qualifyingEntries relies on this when it reads ratings without a null check.
 */
export const clearsBar = ({ rating, catalogueItem }: HubEntry, { minRating, minVotes }: RatingBar) =>
  (rating ?? 0) >= minRating && (catalogueItem?.voteCount ?? 0) >= minVotes;

/** Returns the well rated entries, best first. */
export const qualifyingEntries = (entries: readonly HubEntry[], bar: RatingBar) =>
  entries.filter((entry) => clearsBar(entry, bar)).sort((a, b) => b.rating! - a.rating!);
