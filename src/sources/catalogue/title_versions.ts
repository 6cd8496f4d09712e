import { groupTitleRows } from '../../text/grouping_keys.ts';
import { byRankDescending, type NamedVariant, titleVariantOf } from '../../text/quality_labels.ts';
import { nonEmptyText, type Row, readTmdbId } from '../../text/row_values.ts';
import { yearTextOf } from '../../text/title_years.ts';
import { catalogIdOfRow, ratingOf } from './row_facts.ts';

/** One film or series, as a provider lists it: once for each quality and backup. */
export interface TitleVersions {
  /** In the order of the list. */
  rows: readonly Row[];
  /** The best one first. */
  versions: readonly TitleVersion[];
}
export interface TitleVersion {
  id: number;
  rawName: string;
  row: Row;
  named: NamedVariant;
}

/** Makes an item of each title, in the order of their first rows; what has no id is left out. */
export function groupTitles<Item>(
  rows: readonly Row[],
  idName: 'stream_id' | 'series_id',
  titleKeyOf: (name: string) => string,
  toItem: (title: TitleVersions) => Item,
): Item[] {
  const usable: Row[] = [];
  const titleKeys: string[] = [];
  for (const row of rows) {
    if (catalogIdOfRow(row[idName]) === null) continue;
    usable.push(row);
    titleKeys.push(titleKeyOf(nameOf(row)));
  }
  const titles = groupTitleRows(titleKeys, (place) => ({
    year: yearTextOf(nameOf(usable[place]!)),
    tmdbId: readTmdbId(usable[place]!),
  }));
  return titles.map((places) =>
    toItem(
      versionsOf(
        places.map((place) => usable[place]!),
        idName,
      ),
    ),
  );
}

const nameOf = (row: Row) => nonEmptyText(row.name) ?? '';

function versionsOf(rows: readonly Row[], idName: string): TitleVersions {
  const versions: TitleVersion[] = [];
  const ids = rows.length > 1 ? new Set<number>() : null;
  for (const row of rows) {
    const id = catalogIdOfRow(row[idName])!;
    // A stream that stands in several categories is one version all the same.
    if (ids?.has(id)) continue;
    ids?.add(id);
    const rawName = nameOf(row);
    versions.push({ id, rawName, row, named: titleVariantOf(rawName) });
  }
  if (versions.length > 1) versions.sort((a, b) => byRankDescending(a.named, b.named));
  return { rows, versions };
}

/** The first that a row has. */
export function tmdbIdOf({ rows }: TitleVersions) {
  for (const row of rows) {
    const id = readTmdbId(row);
    if (id !== null) return id;
  }
  return null;
}

/** What the best version does not tell, the first one that does. */
export function factOf({ rows, versions }: TitleVersions, read: (row: Row) => string | null) {
  const own = read(versions[0]!.row);
  if (own !== null || rows.length === 1) return own;
  for (const row of rows) {
    const other = read(row);
    if (other !== null) return other;
  }
  return null;
}

export function categoryIdsOf({ rows }: TitleVersions) {
  const ids = new Set<string>();
  for (const row of rows) {
    const id = nonEmptyText(row.category_id);
    if (id !== null) ids.add(id);
  }
  return [...ids];
}

/** Null when nobody rated it. */
export function highestRatingOf({ rows }: TitleVersions) {
  let highest = 0;
  for (const row of rows) highest = Math.max(highest, ratingOf(row));
  return highest || null;
}
