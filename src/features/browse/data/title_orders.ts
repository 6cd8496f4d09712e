import type { SlicedWork } from '#core/time_slices.ts';
import { type CatalogueTitle, itemYear } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { primaryQualityLabel } from '#features/posters';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import type { HubEntry } from '../hub_data/hub.ts';
import { listedEntry } from '../hub_data/hub_entries.ts';
import { CATEGORY_SORTS, type CategorySort } from '../screens/hub/hub_records.ts';
import { mapInSteps, STEP, sortInSteps, sortPlaces } from './sliced_work.ts';

/** The orders of the browsers' grids, each highest first. */
export type SortMode = 'rating' | 'recent' | 'quality';

/**
 * When the title was added or last changed, in seconds; 0 when unknown. Providers write a number or a date.
 */
export const timestampOf = (title: CatalogueTitle) => secondsOf(title.addedAt);
const secondsOf = (text: string | null) => Number(text) || Date.parse(text ?? '') / 1000 || 0;

function browserQualityRank(label: string | null) {
  if (!label) return 0;
  if (/4K|UHD/i.test(label)) return 4;
  if (/FHD|1080/i.test(label)) return 3;
  return /HD|720/i.test(label) ? 2 : 1;
}

const SORT_KEYS: Record<SortMode, (title: CatalogueTitle) => number> = {
  rating: ({ rating }) => rating ?? 0,
  // A year is less than any date, so titles without one come last, the newest first.
  recent: (title) => timestampOf(title) || (itemYear(title) ?? 0),
  quality: (title) => browserQualityRank(primaryQualityLabel(title)),
};

/** As many titles tell the orders that a list offers. To ask all of a long one would block the page. */
const SAMPLE_SIZE = 1000;

function sampleOf(titles: readonly CatalogueTitle[]) {
  const step = Math.max(1, titles.length / SAMPLE_SIZE);
  return Array.from({ length: titles.length / step }, (_, at) => titles[Math.floor(at * step)]!);
}

/** The orders that tell these titles apart: an M3U list has neither dates nor ratings. */
export function offeredModes(titles: readonly CatalogueTitle[], modes: readonly SortMode[]) {
  const sample = sampleOf(titles);
  return modes.filter((mode) => sample.some((title) => SORT_KEYS[mode](title) > 0));
}

/** Highest first. */
export function* sortTitles(titles: readonly CatalogueTitle[], mode: SortMode): SlicedWork<CatalogueTitle[]> {
  const keys = new Float64Array(titles.length);
  for (const [at, title] of titles.entries()) {
    if (at > 0 && at % STEP === 0) yield;
    keys[at] = SORT_KEYS[mode](title);
  }
  // The difference of two keys would be a new number in memory each time.
  const isLess = (a: number, b: number) => Number(keys[a]! < keys[b]!);
  const places = yield* sortPlaces(titles.length, (a, b) => isLess(a, b) - isLess(b, a));
  return yield* mapInSteps(places, (place) => titles[place]!);
}

export interface Favourite {
  readonly item: BackendTitle;
  /** The same title in the playlist. */
  readonly match: CatalogueTitle | null;
}

/**
 * The rating on the card counts before the playlist's, which may be out of 5, and the
 * playlist's date before the release.
 */
const favouriteKey = ({ item, match }: Favourite, mode: SortMode) =>
  mode === 'recent' ? secondsOf(match?.addedAt || item.releaseDate) : (item.rating ?? match?.rating ?? 0);

export const offeredFavouriteModes = (favourites: readonly Favourite[]) =>
  (['rating', 'recent'] as const).filter((mode) => favourites.some((one) => favouriteKey(one, mode) > 0));

export const sortFavourites = (favourites: readonly Favourite[], mode: SortMode) =>
  favourites.toSorted((a, b) => favouriteKey(b, mode) - favouriteKey(a, mode));

/** A title of a category page, with what it is searched and sorted by. */
export interface GridSortEntry {
  readonly entry: HubEntry;
  readonly recency: number;
  /** The shown name and the playlist's own. */
  readonly foldedNames: readonly [shown: string, listed: string];
  readonly rating: number | null;
}

export const gridEntriesOf = (
  titles: readonly CatalogueTitle[],
  shownNameOf: (title: CatalogueTitle) => string,
) =>
  mapInSteps(titles, (item): GridSortEntry => {
    const entry = listedEntry(item);
    return {
      entry,
      recency: timestampOf(item),
      foldedNames: [comparableWords(shownNameOf(item)), comparableWords(entry.title)],
      rating: item.rating && item.rating > 0 ? item.rating : null,
    };
  });

const CATEGORY_KEYS: Record<CategorySort, (entry: GridSortEntry) => number> = {
  recent: ({ recency }) => recency,
  rated: ({ rating }) => rating ?? -1,
  year: ({ entry }) => entry.year ?? 0,
  az: () => 0,
};

const HAS_ORDER: Record<CategorySort, (title: CatalogueTitle) => boolean> = {
  recent: (title) => timestampOf(title) > 0,
  rated: ({ rating }) => (rating ?? 0) > 0,
  year: (title) => (itemYear(title) ?? 0) > 0,
  az: () => true,
};

/** Only orders by something that a title has, in display order. */
export function offeredSorts(titles: readonly CatalogueTitle[]) {
  const sample = sampleOf(titles);
  return CATEGORY_SORTS.map(({ sort }) => sort).filter((sort) => sample.some(HAS_ORDER[sort]));
}

/** Highest first, and titles with the same key by name. */
export function filterAndSortEntries(entries: readonly GridSortEntry[], sort: CategorySort, text: string) {
  const query = comparableWords(text);
  const keyOf = CATEGORY_KEYS[sort];
  return sortInSteps(
    query ? entries.filter(({ foldedNames }) => foldedNames.some((name) => hasWords(name, query))) : entries,
    (a, b) => {
      const [one, other] = [a.foldedNames[0], b.foldedNames[0]];
      return keyOf(b) - keyOf(a) || Number(one > other) - Number(one < other);
    },
  );
}
