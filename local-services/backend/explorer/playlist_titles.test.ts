import { Hono } from 'hono';
import { expect, it, onTestFinished } from 'vitest';
import { readTitleName } from '#text/title_names.ts';
import { listen } from '../../listen.ts';
import { FilmDatabase } from '../film_data/film_database.ts';
import { readSummaries } from '../film_data/film_records.ts';
import { OwnTitles } from './own_titles.ts';
import { PlaylistTitles } from './playlist_titles.ts';

const FILMS = [
  { id: 948, title: 'Halloween', release_date: '1978-10-25' },
  { id: 610253, title: 'Halloween Kills', release_date: '2021-10-14' },
  {
    id: 194,
    title: 'Amélie',
    original_title: "Le Fabuleux Destin d'Amélie Poulain",
    release_date: '2001-04-25',
  },
];

it.each([
  ['Halloween', 948],
  ['Halloween (Kills)', 610253],
  ['Halloween (Kills) (2021)', 610253],
  ['Halloween (Unknown)', undefined],
  ['Amélie (Le fabuleux destin…)', 194],
])('takes "%s" for film %s and no other', async (name, tmdbId) => {
  const titles = new PlaylistTitles();
  titles.add({ kind: 'movie', name });
  const listed = readSummaries(FILMS, 'movie').filter((film) => titles.versionsOf(film).length > 0);
  expect(listed.map((film) => film.tmdbId)).toEqual(tmdbId ? [tmdbId] : []);

  const tmdb = await listen(
    new Hono().get('/3/search/movie', ({ req, json }) => {
      const words = req.query('query')!.split(' ');
      return json({ results: FILMS.filter(({ title }) => words.every((word) => title.includes(word))) });
    }),
  );
  onTestFinished(() => tmdb.close());
  const database = new FilmDatabase(() => ({ url: tmdb.address, imagesUrl: '', key: '' }));
  const found = await database.inLanguage().identify('movie', readTitleName(name));
  expect(found?.tmdbId).toBe(tmdbId);
});

it('believes a translated name without a year in a category of that language', () => {
  const [film] = readSummaries(FILMS, 'movie');
  const wanted = { ...film!, translations: [{ language: 'fr', title: 'La Nuit des masques' }] };
  const isFound = (categoryLanguage: string) => {
    const titles = new PlaylistTitles();
    titles.add({ kind: 'movie', name: 'La nuit des masques', categoryLanguage });
    return titles.versionsOf(wanted).length > 0;
  };
  expect(['fr', 'es'].map(isFound)).toEqual([true, false]);
});

it('keeps what the list says of titles with a TMDB id, and keeps those for adults apart', async () => {
  const own = new OwnTitles();
  const add = (name: string, category: string, entry: object = {}) =>
    own.add({
      kind: 'movie',
      name,
      streamId: `${name} in ${category}`,
      looks: { categories: [category], categoryIds: [category], picture: 'http://p/a.jpg' },
      ...entry,
    });
  add('Halloween (1978)', 'HORROR', { tmdbId: 948 });
  add('Halloween (1978)', 'NEW');
  add('Halloween (1978)', 'REMAKES', { tmdbId: 1 });
  add('Halloween Kills (2021)', 'XXX', { tmdbId: 610253 });
  add('Halloween Kills (2021)', 'HORROR', { isAdult: true });
  add('Halloween Kills (2021)', 'NEW', { tmdbId: 2 });

  const versionsOf = (film: object) => own.named.versionsOf(readSummaries([film], 'movie')[0]!);
  expect(versionsOf(FILMS[0]!).map(({ filing }) => filing?.categoryIds)).toEqual([['HORROR'], ['NEW']]);
  expect(versionsOf(FILMS[1]!)).toEqual([]);
  const shown = (await own.shownTo({ movie: [], tv: [] }).highlights()).titles('newest', ['movie'], 'en');
  expect(shown.map(({ name, tmdbId }) => [name, tmdbId])).toEqual([['Halloween (1978)', 948]]);
});
