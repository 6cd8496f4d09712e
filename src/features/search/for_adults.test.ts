/*
 * Builds a film list in which the newest and best rated films are for adults, so that a row which
 * sorts by date or rating without a filter would begin with them. The same list passes through the
 * film store, the browse rows, the hub and the search index, once for each way of marking and with
 * or without film data. The rows and the hub must show none of these films, while a search and
 * their own category must still give all ten.
 */
import { expect, it } from 'vitest';
import { FilmRows } from '#features/browse';
import { type CatalogueTitle, FilmStore, SeriesStore } from '#features/catalogue';
import { createHubs } from '../browse/testing/hubs.ts';
import { createParts, filmsOf, inPlaceWork, seriesOf, tmdbItem } from '../catalogue/testing/title_stores.ts';
import type { SearchWork } from './services/search_work.ts';
import { SearchIndex } from './stores/search_index.ts';

const YEAR = new Date().getFullYear();
const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
const QUALITIES = ['4K', 'FHD', 'HD'];

/** The last ten of these films are for adults. They are the newest and the best rated ones. */
const FILMS = LETTERS.flatMap((letter, at) => {
  // The letters from Q on, ten of the 26, are for adults, which leaves 16 others. With three
  // qualities each, the list has 78 rows.
  const isAdult = at >= 16;
  const facts = { tmdb: at + 1, added: at + 1, rating: isAdult ? 9 : 7, category_id: isAdult ? '2' : '1' };
  const name = `${isAdult ? 'Velvet' : 'Harbour'} ${letter}${letter.toLowerCase()}x (${YEAR})`;
  return QUALITIES.map((quality) => ({ ...facts, isAdult, name: `${name} ${quality}` }));
});

it.each([
  { mark: 'flags', hasFilmData: true },
  { mark: 'flags', hasFilmData: false },
  { mark: 'the name of their category', hasFilmData: true },
  { mark: 'the name of their category', hasFilmData: false },
])(
  'finds films for adults, but begins no page with them: marked by $mark, film data: $hasFilmData',
  async ({ mark, hasFilmData }) => {
    const isFlagged = mark === 'flags';
    // In the runs marked by category each row says 0 here, so the category name is the one sign
    // left.
    const rows = FILMS.map(({ isAdult, ...row }) => ({ ...row, is_adult: isFlagged && isAdult ? 1 : 0 }));
    const { parts, tmdb } = createParts<'movie'>(filmsOf(...rows), { hasFilmData: () => hasFilmData });
    const films = new FilmStore(parts);
    const series = new SeriesStore(createParts<'series'>(seriesOf()).parts);
    await films.loadItems();
    const titleRows = new FilmRows(films);
    // The rows are there before the categories are.
    titleRows.recent();
    // The position gives the id: the second name becomes category 2, where the films for adults
    // are. With flags it is the plain NIGHT, so that the name cannot help.
    const names = ['DRAMA', isFlagged ? 'NIGHT' : 'XXX'];
    await films.seedCategories(
      names.map((name, at) => ({ id: String(at + 1), name })),
      null as never,
    );
    await films.titlesIndexed();
    // Both lists hold all 26 ids, those for adults included, so a row made from them has something
    // to leave out.
    const known = hasFilmData ? LETTERS.map((_, at) => tmdbItem(at + 1)) : [];
    tmdb.fetchTrending.mockResolvedValue(known);
    tmdb.fetchTopRated.mockResolvedValue(known);
    await films.tmdbLists.loadMissing();
    const hubs = createHubs({ films, series, work: inPlaceWork, hasFilmData: () => hasFilmData });
    await hubs.ensureKindIndexed('movie');

    const { hero, rows: hubRows } = hubs.hubOf('movie');
    const ofHub = [hero, ...hubRows.flatMap((row) => ('entries' in row ? [row.entries] : []))];
    const shown: Record<string, readonly CatalogueTitle[]> = {
      trending: titleRows.trending,
      topRated: titleRows.topRated,
      recent: titleRows.recent(),
      in4K: titleRows.in4K(),
      inManyQualities: titleRows.inManyQualities(),
      hiddenGems: titleRows.hiddenGems(),
      categories: titleRows.categories().flatMap(({ id }) => titleRows.inCategories(id)),
      hub: ofHub.flatMap((entries) => entries.map(({ entry }) => entry)),
    };
    // Collects the names of the offending rows, so that a failure says which ones they are.
    const adults = Object.entries(shown).flatMap(([row, titles]) =>
      titles.some(({ name }) => name.startsWith('Velvet')) ? row : [],
    );
    expect(adults).toEqual([]);
    // 16 and not 48, since the three qualities of a film count as one title. The lengths also keep
    // empty rows from passing the check above.
    expect([shown.recent, shown.in4K, shown.categories].map((row) => row!.length)).toEqual([16, 16, 16]);
    expect(ofHub.filter((entries) => entries.length > 0).length).toBeGreaterThan(1);

    const search = new SearchIndex(
      { films, series, liveTv: { visibleChannels: () => [] } } as never,
      { run: async () => null } as unknown as SearchWork,
      { names: () => [] },
    );
    await search.warmSearchIndex();
    expect(search.searchLocalCatalogue('velvet').movies).toHaveLength(10);
    expect(films.tiles('2')).toHaveLength(10);
  },
);
