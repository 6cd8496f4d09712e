/*
 * Runs readPerson on an invented person with one film both played in and directed, one that is out
 * but lacks a poster, and one still to come.
 */
import { expect, it } from 'vitest';
import { readPerson } from './film_records.ts';

it('keeps coming films that have no poster so far, and what somebody did besides playing', () => {
  const film = (id: number, more: object) => ({ id, title: `Film ${id}`, media_type: 'movie', ...more });
  const person = readPerson({
    id: 1,
    name: 'Ada Stone',
    combined_credits: {
      cast: [
        film(1, { character: 'Ida', release_date: '2001-01-01', poster_path: '/a.jpg', vote_count: 9 }),
        film(2, { character: 'Ida', release_date: '2001-01-01' }),
        film(3, { character: 'Ida', release_date: '2999-01-01' }),
      ],
      crew: [film(1, { job: 'Director', release_date: '2001-01-01', poster_path: '/a.jpg' })],
    },
  });
  // Film 1 appears once with role and job together, film 2 is dropped, and film 3 comes last for
  // want of votes.
  expect(person?.credits.map(({ tmdbId, character, job }) => [tmdbId, character, job])).toEqual([
    [1, 'Ida', 'Director'],
    [3, 'Ida', undefined],
  ]);
});
