import { expect, it, vi } from 'vitest';
import { fakeNetwork, type Reply, testContext } from '../testing.ts';
import { TmdbApi } from './tmdb_api.ts';
import { TmdbClient } from './tmdb_client.ts';
import { personFilmographyFromTmdb } from './tmdb_person.ts';

function open(respond: (url: URL) => Reply | Promise<Reply>) {
  const { http, requests, paths } = fakeNetwork(respond);
  const api = new TmdbApi({ http, tmdbUrl: 'https://tmdb.example', tmdbKey: 'key' });
  return { requests, paths, tmdb: new TmdbClient({ ...testContext, api, language: () => 'fr-FR' }) };
}

it('runs five calls four at a time, also when one fails', async () => {
  const replies: ((reply: Reply) => void)[] = [];
  const { tmdb, requests } = open(() => new Promise((resolve) => replies.push(resolve)));
  const calls = [1, 2, 3, 4, 5].map((id) => tmdb.getTmdbJson(`/movie/${id}`));
  expect(requests).toHaveLength(4);
  replies[0]!({ status: 500 });
  await vi.waitUntil(() => replies.length === 5, { interval: 1 });
  for (const reply of replies) reply({ body: { id: 1 } });
  expect(await Promise.all(calls)).toEqual([null, ...Array(4).fill({ id: 1 })]);
  expect(requests[4]!.address).toBe('https://tmdb.example/3/movie/5?api_key=key&language=fr-FR');
});

it('keeps a top list without its failed page, but neither an empty one nor one from before a clear', async () => {
  let failing = ['1', '2', '3'];
  const { tmdb, requests } = open(({ searchParams }) => {
    const page = searchParams.get('page')!;
    return failing.includes(page)
      ? { status: 500 }
      : { body: { results: [{ id: Number(page), backdrop_path: '/b' }, { id: 9 }] } };
  });
  expect(await tmdb.fetchTopRated('series')).toEqual([]);
  failing = ['2'];
  const outdated = tmdb.fetchTopRated('series');
  tmdb.clearListMemo();
  expect((await outdated).map(({ id }) => id)).toEqual([1, 3]);
  await Promise.all([tmdb.fetchTopRated('series'), tmdb.fetchTopRated('series')]);
  await tmdb.fetchTopRated('series');
  expect(requests).toHaveLength(9);
});

it.each([
  ['one fitting year', 2020, 2],
  ['two films of that name', null, undefined],
  ['no fitting year', 2000, undefined],
])('finds a cast by title with %s', async (_, year, tmdbId) => {
  const results = [
    { id: 1, title: 'Dune', release_date: '1984-12-14' },
    { id: 2, title: 'Düne', release_date: '2021-09-15' },
    { id: 3, title: 'Dune', release_date: '2021-01-01', adult: true },
  ];
  const { tmdb } = open(() => ({
    body: { results, cast: [{ id: 7, name: 'Ann', roles: [{ character: 'Paul' }] }] },
  }));
  const found = await tmdb.findCastByTitle('FR - Dune', 'movie', { year });
  expect(found?.tmdbId).toBe(tmdbId);
  if (found) expect(found.cast).toMatchObject([{ name: 'Ann', character: 'Paul' }]);
});

it.each([
  ['the only result of its year', 'Los pilotos', { year: 1983 }, [{}], 4],
  ['a result of another year', 'Los pilotos', { year: 1999 }, [{}], undefined],
  ['one of several results', 'Los pilotos', { year: 1983 }, [{}, { id: 5 }], undefined],
  ['the only result', 'Los pilotos', {}, [{}], 4],
  ['a result with a longer name', 'Pilots', {}, [{}], undefined],
  ['a result with more in brackets', 'Pilots Fast', {}, [{ title: 'Pilots (Fast)' }], 4],
  ['the result that has it in its own language', 'Los pilotos', { languages: ['es'] }, [{}, { id: 5 }], 5],
])('takes a name that TMDB does not show for %s', async (_, name, known, rows, tmdbId) => {
  const results = rows.map((row) => ({ id: 4, title: 'The Pilots', release_date: '1983-09-10', ...row }));
  const inSpanish = results.map((row) => (row.id === 5 ? { ...row, title: 'Los Pilotos' } : row));
  const { tmdb } = open(({ searchParams }) => ({
    body: { results: searchParams.get('language') === 'es' ? inSpanish : results, cast: [] },
  }));
  // A search that knows less does not decide for the others.
  await tmdb.findCastByTitle(name, 'movie');
  expect((await tmdb.findCastByTitle(name, 'movie', known))?.tmdbId).toBe(tmdbId);
});

it('orders a collection by date, and asks again only after a failure', async () => {
  const parts = [{ id: 3 }, { id: 2, release_date: '2002-11-15' }, { id: 1, release_date: '2001-11-16' }];
  let status = 500;
  const { tmdb, paths } = open(({ pathname }) =>
    pathname.includes('collection')
      ? { status, body: { parts } }
      : { body: { belongs_to_collection: { id: 9 } } },
  );
  expect(await tmdb.collectionMovieIds(2)).toEqual([]);
  status = 200;
  expect(await tmdb.collectionMovieIds(2)).toEqual([1, 2, 3]);
  await tmdb.collectionMovieIds(2);
  expect(paths()).toEqual(['/3/movie/2', '/3/collection/9', '/3/collection/9']);
});

it('builds a filmography of real roles, and counts the age in calendar days', () => {
  const role = { media_type: 'movie', vote_count: 301, vote_average: 7, poster_path: '/p' };
  const cast = [
    { ...role, id: 1, release_date: '1999-01-01', order: 16 },
    { ...role, id: 1, media_type: 'tv', first_air_date: '2005-01-01' },
    { ...role, id: 2, character: 'Himself - Host' },
    { ...role, id: 3, genre_ids: [99] },
    { ...role, id: 4, character: 'The Selfish Giant' },
    { ...role, id: 4 },
  ];
  const person = { id: 1, name: 'Ann', birthday: '1970-06-15', combined_credits: { cast } };
  const on = (day: number) => personFilmographyFromTmdb(person, testContext, new Date(2025, 5, day))!;
  expect([on(14).actor.age, on(15).actor.age]).toEqual([54, 55]);
  expect(on(1).filmography.map(({ kind, tmdbId }) => `${kind} ${tmdbId}`)).toEqual([
    'series 1',
    'movie 1',
    'movie 4',
  ]);
  expect(on(1).topRatedFilms.map(({ tmdbId }) => tmdbId)).toEqual([4]);
});
