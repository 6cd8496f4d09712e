import { readTitleName } from '#text/title_names.ts';
import { addPosition, type Positions, positionsOf } from '../stores/positions.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';
import { isTmdbId, itemYear } from './title_match.ts';

/** The TMDB id of an entry, which may have been found after the list had arrived. */
type TmdbIdOf = (entry: CatalogueTitle) => number | null;

const seasonOf = ({ rawName, name }: CatalogueTitle) => readTitleName(rawName ?? name).season;

/**
 * Whether two entries are the same film or series, whatever the language of their names. A season that the
 * provider lists as a series of its own stays one, and providers give remakes the id of the original.
 */
export function isOneTitle(a: CatalogueTitle, b: CatalogueTitle, tmdbIdOf: TmdbIdOf) {
  if (a.kind !== b.kind) return false;
  if (a.id === b.id) return true;
  const tmdbId = tmdbIdOf(a);
  return isTmdbId(tmdbId) && tmdbId === tmdbIdOf(b) && isOfSeasonAndYear(a, seasonOf(b), itemYear(b));
}

/** Tells the entries apart that share a TMDB id. Without a year any is possible. */
export function isOfSeasonAndYear(entry: CatalogueTitle, season: number | null, year: number | null) {
  const own = itemYear(entry);
  return seasonOf(entry) === season && (own === null || year === null || Math.abs(own - year) <= 1);
}

interface OneOfEachOptions<Item> {
  readonly entryOf: (item: Item) => CatalogueTitle;
  readonly tmdbIdOf: TmdbIdOf;
  /** Of a title's items, the first one with the lowest rank is taken, in the place of its first item. */
  readonly rankOf?: (item: Item) => number;
  readonly most?: number;
  /** The items are entries of the list, each of them once. So those without a TMDB id need no comparison. */
  readonly areDistinct?: boolean;
}

/**
 * One item for each title, so that a row has one tile for a film that the playlist has in several languages.
 */
export function oneOfEachTitle<Item>(
  items: Iterable<Item>,
  {
    entryOf,
    tmdbIdOf,
    rankOf = () => 0,
    most = Number.POSITIVE_INFINITY,
    areDistinct = false,
  }: OneOfEachOptions<Item>,
) {
  const taken: Item[] = [];
  const placesById: Positions<number> = new Map();
  for (const item of items) {
    if (taken.length >= most) break;
    const entry = entryOf(item);
    const tmdbId = tmdbIdOf(entry);
    if (areDistinct && !isTmdbId(tmdbId)) {
      taken.push(item);
      continue;
    }
    const id = isTmdbId(tmdbId) ? tmdbId : -entry.id;
    // Most titles are listed once, so they cost no more than this.
    if (!placesById.has(id)) {
      placesById.set(id, taken.push(item) - 1);
      continue;
    }
    const place = positionsOf(placesById, id).find((at) => isOneTitle(entryOf(taken[at]!), entry, tmdbIdOf));
    if (place === undefined) addPosition(placesById, id, taken.push(item) - 1);
    else if (rankOf(item) < rankOf(taken[place]!)) taken[place] = item;
  }
  return taken;
}
