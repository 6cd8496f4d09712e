/*
 * Checks that copies of one title become one tile in each place that shows titles: the store, the
 * category index, the hub and the search. The first test follows one list of French and English
 * copies through all of them, the second changes an id between two openings of a screen, and the
 * third runs the shared table of same titles against the search. Each test loads its stores and
 * merges the copies before it reads tiles.
 */
import { expect, it } from 'vitest';
import { lookOf } from '#core/titles.ts';
import { CategoryIndexCache } from '#features/browse';
import { type CatalogueTitle, FilmStore, knownTitle, SeriesStore, type Titles } from '#features/catalogue';
import { SAME_TITLES } from '#text/testing/same_titles.ts';
import { createHubs } from '../browse/testing/hubs.ts';
import { createParts, filmsOf, inPlaceWork, openFilms, seriesOf } from '../catalogue/testing/title_stores.ts';
import type { SearchWork } from './services/search_work.ts';
import { SearchIndex } from './stores/search_index.ts';

/**
 * Single words in alphabetical order, because the checks take the last word of a title, sort these
 * words and compare them with this list as it stands.
 */
const NIGHTS = ['Alba', 'Brio', 'Cora', 'Dama', 'Echo', 'Fado', 'Gala', 'Halo'];
const YEAR = new Date().getFullYear();
const FRENCH = 'Borealis Nuit';
/**
 * Holds no series. The tests about films share it where a hub or the search asks for a series
 * store.
 */
const series = new SeriesStore(createParts<'series'>(seriesOf()).parts);

/**
 * The index is warmed before it is handed over, so callers can search at once. There are no
 * channels, and the search work answers null.
 */
async function searchIn(films: FilmStore, shows: SeriesStore) {
  const search = new SearchIndex(
    { films, series: shows, liveTv: { visibleChannels: () => [] } } as never,
    { run: async () => null } as unknown as SearchWork,
    { names: () => [] },
  );
  await search.warmSearchIndex();
  return search;
}

/** The first row of the Films tab. */
const newestIn = (hubs: ReturnType<typeof createHubs>) =>
  hubs.hubOf('movie').rows.flatMap((row) => (row.kind === 'posters' ? row : []))[0]!;

it.each([
  { list: 'with ids', english: 'Borealis Night', hasIds: true, hasFilmData: true },
  { list: 'whose ids have been found', english: 'Borealis Night', hasIds: false, hasFilmData: true },
  // Nothing but equal names shows there what is one film.
  { list: 'without film data', english: 'The Borealis Nuit', hasIds: false, hasFilmData: false },
])(
  'shows the same titles everywhere, each once, in a list $list',
  async ({ english, hasIds, hasFilmData }) => {
    // Each night gives two rows. The French ones are all in category 1, the English ones in turn
    // in 1 and 2. Category 1 thus has 12 rows for 8 films and category 2 has 4 rows for 4 films.
    // Alba is the newest with 99, Halo the oldest with 92.
    const rows = NIGHTS.flatMap((night, at) => {
      const facts = { tmdb: hasIds ? at + 1 : undefined, added: 99 - at };
      return [
        { ...facts, name: `FR - ${FRENCH} ${night} (${YEAR})`, category_id: 1 },
        { ...facts, name: `EN - ${english} ${night} (${YEAR})`, category_id: at % 2 ? 2 : 1 },
      ];
    });
    const { parts, identities } = createParts<'movie'>(filmsOf(...rows), { hasFilmData: () => hasFilmData });
    const films = new FilmStore(parts);
    await films.loadItems();
    await films.seedCategories(
      ['FR | DRAME', 'EN | DRAMA'].map((name, at) => ({ id: String(at + 1), name })),
      null as never,
    );
    // Both names of a night lead to the same id: Borealis Nuit Brio and Borealis Night Brio both
    // get 2. This stands in for the ids that the rows lack.
    if (hasFilmData && !hasIds)
      for (const name of [FRENCH, english])
        for (const [at, night] of NIGHTS.entries()) identities.set(`${name} ${night}`, YEAR, at + 1);
    await films.titlesIndexed();
    films.mergeCopies();
    const nightsOf = (titles: readonly CatalogueTitle[]) =>
      titles.map(({ name }) => name.split(' ').at(-1)).sort();

    // Merging takes no rows away: all 16 items stay, and the tiles alone come down to 8.
    expect(films.items).toHaveLength(2 * NIGHTS.length);
    expect(nightsOf(films.tiles())).toEqual(NIGHTS);
    expect(nightsOf(films.tiles('1'))).toEqual(NIGHTS);

    const index = new CategoryIndexCache((title) => lookOf(knownTitle(title, '')));
    const { rows: categories, total } = await index.ensureCategoryIndex(films);
    // The total first, then the two categories. Counting rows would give 16, 12 and 4 instead.
    expect([total, ...categories.map(({ count }) => count)]).toEqual([8, 8, 4]);

    const hubs = createHubs({
      films,
      series,
      work: inPlaceWork,
      hasFilmData: () => hasFilmData,
      language: () => 'fr',
    });
    await hubs.ensureKindIndexed('movie');
    const row = newestIn(hubs);
    expect(row.total).toBe(8);
    expect(nightsOf(row.entries.map(({ entry }) => entry))).toEqual(NIGHTS);

    const search = await searchIn(films, series);
    const found = search.searchLocalCatalogue('borealis').movies;
    expect(found.map(({ title }) => title.split(' ').at(-1)).sort()).toEqual(NIGHTS);
  },
);

it('brings a film back on the next screen when the wrong id that hid it has been corrected', async () => {
  const { films, identities } = await openFilms(
    ...NIGHTS.map((night) => ({ name: `${FRENCH} ${night} (${YEAR})`, added: 9 })),
    { name: `Aladdin (${YEAR})`, added: 99 },
    { name: `Le Voleur (${YEAR})`, added: 98 },
  );
  const hubs = createHubs({ films, series, work: inPlaceWork });
  // The steps of opening a screen, in their order: the copies are merged first, so that the hub is
  // indexed from the merged tiles. The result is the number of tiles, the total of the newest row
  // and its first two titles.
  const openScreen = async () => {
    films.mergeCopies();
    await hubs.ensureKindIndexed('movie');
    const row = newestIn(hubs);
    return [films.tiles().length, row.total, row.entries.slice(0, 2).map(({ title }) => title)];
  };
  // With one id for both, Le Voleur counts as a copy of Aladdin. Eight nights and one more film
  // make 9, and a night follows Aladdin directly.
  identities.set('Aladdin', YEAR, 812);
  identities.set('Le Voleur', YEAR, 812);
  expect(await openScreen()).toEqual([9, 9, ['Aladdin', `${FRENCH} Alba`]]);
  // The corrected id parts the two again. The stores and hubs are the same as before, so the
  // second opening has to notice the change by itself: 10 titles, with Le Voleur back in second
  // place by its date.
  identities.set('Le Voleur', YEAR, 813, 'details');
  expect(await openScreen()).toEqual([10, 10, ['Aladdin', 'Le Voleur']]);
});

it.each(SAME_TITLES)('finds every title by its own name: %s', async (_, listed, expected, kinds) => {
  // The expected text has one word per title, made of the numbers of its rows. With "12 3", row 2
  // belongs to "12" and row 3 to "3". The number is looked for as text, so this relies on row
  // numbers of one digit.
  const titleOf = (row: number) => expected.split(' ').find((title) => title.includes(`${row}`))!;
  for (const kind of kinds)
    for (const hasIds of [true, false])
      for (const hasFilmData of [true, false]) {
        const rows = listed.map(({ name, tmdb }) => ({ name, tmdb: hasIds ? tmdb : undefined }));
        const isFilm = kind === 'movie';
        const options = { hasFilmData: () => hasFilmData };
        // Both stores are made for either kind, since the search takes both. The one that is not
        // under test stays empty.
        const films = new FilmStore(createParts<'movie'>(filmsOf(...(isFilm ? rows : [])), options).parts);
        const shows = new SeriesStore(
          createParts<'series'>(seriesOf(...(isFilm ? [] : rows)), options).parts,
        );
        const store = (isFilm ? films : shows) as Titles;
        await Promise.all([films.loadItems(), shows.loadItems()]);
        await Promise.all([films.titlesIndexed(), shows.titlesIndexed()]);
        films.mergeCopies();
        shows.mergeCopies();
        const rowsOf = (tile: CatalogueTitle) =>
          store.copiesOf(tile).flatMap(({ versions }) => versions.map(({ id }) => id));
        // All versions behind a tile must lead to the same expected title, so a tile that mixes
        // two titles gives a set of 2 and fails.
        for (const tile of store.tiles()) expect(new Set(rowsOf(tile).map(titleOf)).size).toBe(1);
        const search = await searchIn(films, shows);
        for (const [at, { name }] of listed.entries()) {
          // A viewer would not type the language mark: "FR - Name" is searched as "Name".
          const typed = name.replace(/^[A-Z]{2} - /, '');
          const found = search.searchLocalCatalogue(typed)[isFilm ? 'movies' : 'series'];
          // The first result may be any copy, as long as it belongs to the same title as the
          // listed row. The typed text is on both sides so that a failure names the search, and
          // finding nothing gives "undefined", which fails as well.
          expect(`${typed}: ${found[0] && titleOf(found[0].id)}`).toBe(`${typed}: ${titleOf(at + 1)}`);
        }
      }
});
