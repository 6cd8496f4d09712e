import { readTitleName } from '#text/title_names.ts';
import { type CatalogueTitle, idOfTitle, isSeriesEntry } from '../stores/title_index.ts';
import { isTmdbId, itemYear, type TitleLookups } from './title_match.ts';

const seasonOf = ({ rawName, name }: CatalogueTitle) => readTitleName(rawName ?? name).season;

/**
 * Whether two entries are the same film or series, whatever the language of their names. A season that the provider lists
 * as a series of its own stays one, and providers give remakes the id of the original.
 */
export function isOneTitle(a: CatalogueTitle, b: CatalogueTitle) {
  if (isSeriesEntry(a) !== isSeriesEntry(b)) return false;
  if (idOfTitle(a) === idOfTitle(b)) return true;
  return isTmdbId(a.tmdbId) && a.tmdbId === b.tmdbId && isOfSeasonAndYear(a, seasonOf(b), itemYear(b));
}

/** Tells the entries apart that share a TMDB id. Without a year any is possible. */
export function isOfSeasonAndYear(entry: CatalogueTitle, season: number | null, year: number | null) {
  const own = itemYear(entry);
  return seasonOf(entry) === season && (own === null || year === null || Math.abs(own - year) <= 1);
}

/** The first item of each title, so that a row has one tile for a film that the playlist has in several languages. */
export function oneOfEachTitle<Item>(
  items: Iterable<Item>,
  entryOf: (item: Item) => CatalogueTitle,
  most = Number.POSITIVE_INFINITY,
) {
  const taken: Item[] = [];
  const entriesById = new Map<string, CatalogueTitle[]>();
  for (const item of items) {
    if (taken.length >= most) break;
    const entry = entryOf(item);
    const key = `${isSeriesEntry(entry)} ${isTmdbId(entry.tmdbId) ? entry.tmdbId : `own ${idOfTitle(entry)}`}`;
    const others = entriesById.get(key) ?? [];
    if (others.some((other) => isOneTitle(other, entry))) continue;
    entriesById.set(key, [...others, entry]);
    taken.push(item);
  }
  return taken;
}

/** All entries of a title, the best for the viewer first. Without a TMDB id that is the entry itself. */
export function copiesOf<Title extends CatalogueTitle>(
  lookups: Pick<TitleLookups<Title>, 'byTmdbId'>,
  entry: Title,
) {
  const copies = isTmdbId(entry.tmdbId) ? lookups.byTmdbId(entry.tmdbId) : [];
  const same = copies.filter((copy) => isOneTitle(copy, entry));
  return same.length > 0 ? same : [entry];
}
