import type { PlatformKey } from '#text/platforms.ts';
import type { CatalogueHub, GenreCount, HubEntry, PlatformPage } from './hub.ts';
import { clearsBar, countedRow, makeRow, qualifyingEntries, top10Row } from './hub_entries.ts';

const FEWEST_OF_GENRE = 3;
const GENRE_CHIPS = 8;
const GENRE_ROWS = 3;
const HERO_CANDIDATES = 20;
const HERO = { minRating: 7, minVotes: 200 };
const TOP_RATED = { minRating: 7.3, minVotes: 200 };

/** Returns null for a platform of which the playlist has nothing. */
export function buildPlatformPage(
  hub: Pick<CatalogueHub<unknown>, 'kind' | 'genreNames'>,
  platform: PlatformKey,
  entries: readonly HubEntry[],
  isComplete: boolean,
): PlatformPage | null {
  if (entries.length === 0) return null;
  const rowOf = isComplete ? countedRow : makeRow;

  const genres = countGenres(entries, hub.genreNames);
  const firstRecentYear = new Date().getFullYear() - 2;
  const recent = entries
    .filter(({ year }) => (year ?? 0) >= firstRecentYear)
    .sort((a, b) => b.year! - a.year!);
  const where = (test: (item: NonNullable<HubEntry['catalogueItem']>) => boolean) =>
    entries.filter(({ catalogueItem }) => catalogueItem && test(catalogueItem));
  const miniseries = where(({ isMiniseries }) => isMiniseries);
  const korean = where(({ originalLanguage }) => originalLanguage === 'ko');
  const french = where(
    ({ originalLanguage, countries }) => originalLanguage === 'fr' || countries.includes('FR'),
  );
  const rows = [
    // Titles that come from a category of the playlist have no order of merit.
    entries[0]!.catalogueItem && top10Row('hubTop10', entries),
    rowOf('hubRecent', recent),
    makeRow('hubTopRated', qualifyingEntries(entries, TOP_RATED)),
    ...(hub.kind === 'series' ? [rowOf('hubMini', miniseries), rowOf('hubKorean', korean)] : []),
    rowOf('hubFrench', french),
    ...genres.slice(0, GENRE_ROWS).map(({ genreId, name }) => {
      const ofGenre = where(({ genreIds }) => genreIds.includes(genreId));
      return rowOf('hubGenre', ofGenre, { genreId, genreName: name });
    }),
  ];
  return {
    count: isComplete ? entries.length : null,
    hero:
      entries.slice(0, HERO_CANDIDATES).find((entry) => entry.backdropUrl && clearsBar(entry, HERO)) ??
      entries.find(({ backdropUrl }) => backdropUrl) ??
      entries[0]!,
    genres: genres.slice(0, GENRE_CHIPS),
    rows: rows.flatMap((row) => (row ? [{ ...row, platform }] : [])),
    entries,
  };
}

function countGenres(entries: readonly HubEntry[], names: ReadonlyMap<number, string>): GenreCount[] {
  const counts = new Map<number, number>();
  for (const { genreIds } of entries) for (const id of genreIds) counts.set(id, (counts.get(id) ?? 0) + 1);
  return [...counts]
    .flatMap(([genreId, count]) => {
      const name = names.get(genreId);
      return name && count >= FEWEST_OF_GENRE ? [{ genreId, name, count }] : [];
    })
    .sort((a, b) => b.count - a.count);
}
