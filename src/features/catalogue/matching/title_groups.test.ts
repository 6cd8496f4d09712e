/*
 * Loads small film and series lists into their stores and checks which entries end up behind one
 * tile. Entries that share a listed id are compared on loading, while ids found later, or equal
 * names where there is no film data, count only after `mergeCopies`. The viewer's language, the
 * category asked for and the hidden categories then decide which entry stands for the title.
 * Entries get their `id` from their row, counted from 1, and several checks rely on that.
 */
import { expect, it, vi } from 'vitest';
import { SAME_TITLES } from '#text/testing/same_titles.ts';
import { FilmStore } from '../stores/film_store.ts';
import { SeriesStore } from '../stores/series_store.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';
import type { Titles } from '../stores/title_store.ts';
import { createParts, filmsOf, openFilms, seriesOf } from '../testing/title_stores.ts';

it.each(SAME_TITLES)('tells titles that share an id apart: %s', async (_, listed, titles, kinds) => {
  // The order of the list decides nothing.
  for (const order of [listed, listed.toReversed()]) {
    for (const kind of kinds) {
      const store =
        kind === 'movie'
          ? new FilmStore(createParts<'movie'>(filmsOf(...order)).parts)
          : new SeriesStore(createParts<'series'>(seriesOf(...order)).parts);
      await store.loadItems();
      // Turns an entry's id back into its row in `listed`, whatever the order. With two rows
      // reversed, id 1 is `order[0]`, which is `listed[1]`, so it gives 2.
      const rowsOf = ({ versions }: CatalogueTitle) =>
        versions.map(({ id }) => listed.indexOf(order[id - 1]!) + 1);
      const tiles: readonly CatalogueTitle[] = store.tiles();
      // Each tile becomes the row numbers of its title, so rows 1 and 3 as one title and row 2
      // alone read "13 2". Sorting makes the result independent of the order of tiles.
      const found = tiles.map((tile) => (store as Titles).copiesOf(tile).flatMap(rowsOf).sort().join(''));
      expect(found.sort().join(' ')).toBe(titles);
    }
  }
});

it('keeps entries apart when a backend leaves the season out of their names, or one id stands for everything', async () => {
  const seasons = seriesOf({ name: 'Naruto S01', tmdb: 46 }, { name: 'Naruto S02', tmdb: 46 });
  // The name is replaced after `seriesOf` has read the season from it, so both entries are called
  // "Naruto" and share an id, yet must stay two tiles.
  const series = new SeriesStore(
    createParts<'series'>(seasons.map((season) => ({ ...season, name: 'Naruto' }))).parts,
  );
  await series.loadItems();
  expect(series.tiles()).toHaveLength(2);
  const names = Array.from({ length: 501 }, (_, at) => ({ name: `Film no${at}x`, tmdb: 1 }));
  const { films } = await openFilms(...names);
  expect(films.tiles()).toHaveLength(501);
});

it('never takes a film for a series', async () => {
  const { films } = await openFilms({ name: 'Arena', tmdb: 5 });
  // Both are the first of their lists and agree in name and TMDB id, so only `kind` can tell them
  // apart. It has to be compared before the ids.
  expect(films.areOne(films.items[0]!, seriesOf({ name: 'Arena', tmdb: 5 })[0]!)).toBe(false);
});

const namesOf = (titles: readonly { name: string }[]) => titles.map(({ name }) => name);

it('joins entries when ids have been found for them, on the next screen, and parts them again', async () => {
  const { films, identities, language } = await openFilms(
    { name: 'FR - Le Parrain (1972)' },
    { name: 'EN - The Godfather (1972)' },
    { name: 'EN - Heat (1995)' },
    { name: 'DE - Der Pate', tmdb: 238 },
  );
  const [french, english, , german] = films.items;
  const all = ['Le Parrain', 'The Godfather', 'Heat', 'Der Pate'];
  const onChange = vi.fn();
  films.subscribe(onChange);
  // A title without another entry moves nothing, and a guess hides no film.
  identities.set('Heat', 1995, 949);
  // "Der Pate" lists 238 already, so a sure id would join the two here. `tmdbIdOf` still reports
  // the guess.
  identities.set('Le Parrain', 1972, 238, 'guess');
  films.mergeCopies();
  expect([onChange.mock.calls.length, films.tmdbIdOf(french!)]).toEqual([0, 238]);

  identities.set('Le Parrain', 1972, 238);
  identities.set('The Godfather', 1972, 238);
  const { revision } = films;
  // The ids are known by now, but the tiles must not change before the merge.
  expect(namesOf(films.tiles())).toEqual(all);
  films.mergeCopies();
  expect([onChange.mock.calls.length, films.revision > revision]).toEqual([1, true]);
  expect(namesOf(films.tiles())).toEqual(['Le Parrain', 'Heat']);
  // Without a change the very same array comes back, so callers can compare by identity.
  expect(films.tiles()).toBe(films.tiles());
  expect(new Set(films.copiesOf(german!))).toEqual(new Set([french, english, german]));
  expect([films.areOne(german!, english!), films.tileFor({ tmdbId: 238 })]).toEqual([true, french]);
  // Another language needs no merge: the title keeps its place and only the entry that stands for
  // it changes.
  language.code = 'de';
  expect(namesOf(films.tiles())).toEqual(['Der Pate', 'Heat']);

  // A refresh leaves them together, while its names are still being read.
  const seen: number[] = [];
  // Notes the number of tiles at each notification. A 4 among them would mean that the joined
  // entries had come apart during the refresh.
  const unsubscribe = films.subscribe(() => seen.push(films.tiles().length));
  await films.refreshItemsInBackground();
  await films.titlesIndexed();
  films.mergeCopies();
  expect(new Set(seen)).toEqual(new Set([2]));
  unsubscribe();

  // The title's page has learned that it is another film.
  identities.set('The Godfather', 1972, 240, 'details');
  // A merge works out the joined titles anew, so it also parts them: 240 takes the English entry
  // out, while the French and the German one still share 238.
  films.mergeCopies();
  expect(namesOf(films.tiles())).toEqual(['Der Pate', 'The Godfather', 'Heat']);
  expect(films.tileFor({ tmdbId: 238, title: 'The Godfather', year: 1972 })).not.toBe(english);
});

it('goes by names where there is no film data, and by the language rather than the picture', async () => {
  const rows = [
    { name: 'FR - Heat (1995)', stream_icon: '' },
    { name: 'DE - Heat' },
    { name: 'FR - Batman' },
    { name: 'DE - The Batman' },
    { name: 'DE - The Office (US)' },
    { name: 'ES - The Office (UK)' },
    { name: 'FR - Dune', tmdb: 841 },
    { name: 'DE - Dune', tmdb: 438_631 },
    { name: 'DE - John Wick: Kapitel 4 (2023)' },
    { name: 'FR - John Wick : Chapitre 4 (2023)' },
  ];
  // Without film data no ids are found, so equal names may join entries.
  const { parts } = createParts<'movie'>(filmsOf(...rows), { hasFilmData: () => false });
  const films = new FilmStore(parts);
  await films.loadItems();
  // The names have to be read first, as a merge before that joins nothing.
  await films.titlesIndexed();
  expect(films.tiles()).toHaveLength(rows.length);
  films.mergeCopies();
  // Only 2 and 9 lose their tiles: "Heat" goes to entry 1 and "John Wick" to entry 10, both
  // French. Different articles, countries in brackets or listed ids keep the other pairs apart.
  expect(films.tiles().map(({ id }) => id)).toEqual([1, 3, 4, 5, 6, 7, 8, 10]);
  // The other entry lends its poster.
  expect([films.tiles()[0]!.posterUrl, films.posterOf(films.tiles()[0]!)]).toEqual([null, 'a.jpg']);
});

it('takes the first of the list for the tile where all suit the viewer equally well', async () => {
  const { films, identities } = await openFilms(
    { name: 'The Godfather (1972)' },
    { name: 'Der Pate', tmdb: 238 },
    { name: 'Il padrino', tmdb: 238 },
  );
  identities.set('The Godfather', 1972, 238);
  films.mergeCopies();
  // Entries with a found id are gathered after those that list it, so the first of the list has to
  // be picked by its place there and not by its place in the group.
  expect(films.tiles()).toEqual([films.items[0]]);
  for (const film of films.items) expect(films.tileOf(film)).toBe(films.items[0]);
});

it('takes no word of a title for the country of a market that reads other letters', async () => {
  const { films, language } = await openFilms(
    { name: 'FR - Minuit à Paris (2011)', tmdb: 59436 },
    { name: 'EN - Midnight in Paris (2011)', tmdb: 59436 },
  );
  language.code = 'en';
  expect(namesOf(films.tiles().filter(films.isReadable))).toEqual(['Midnight in Paris']);
});

it('shows of each category the entry that lies in it', async () => {
  const { films, hidden } = await openFilms(
    { name: 'FR - Le Parrain', tmdb: 238, category_id: 1 },
    { name: 'EN - The Godfather', tmdb: 238, category_id: 2 },
    { name: 'DE - Der Pate', tmdb: 238, category_id: 2 },
    { name: 'EN - Heat', tmdb: 949, category_id: 3 },
  );
  const shown = (ids?: string) => namesOf(films.tiles(ids));
  // Category 2 shows "The Godfather" although the whole list shows the title as "Le Parrain",
  // which lies in category 1 only. Several categories are given as one string with commas.
  expect([shown(), shown('2'), shown('2,3'), shown('4')]).toEqual([
    ['Le Parrain', 'Heat'],
    ['The Godfather'],
    ['The Godfather', 'Heat'],
    [],
  ]);
  // Hiding category 1 takes away the French entry but not the title, which another entry now
  // represents.
  hidden.hide('1');
  expect([shown(), shown('1')]).toEqual([['The Godfather', 'Heat'], []]);
});
