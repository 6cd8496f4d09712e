import { expect, it } from 'vitest';
import { identifyTitle, type KnownFilm } from './identify_title.ts';
import { comparableWords } from './plain_letters.ts';
import { FILM_ROWS, FILMS, type FilmFacts } from './testing/real_films.ts';
import { readTitleName } from './title_names.ts';

interface Found extends KnownFilm {
  readonly id: number;
}

const wordsOf = (text: string) => comparableWords(text).split(' ').filter(Boolean);

/** Like TMDB's: each word has to begin one of a title's words, in any language. */
const searchIn =
  (films: readonly FilmFacts[]) =>
  async (query: string, language = 'en'): Promise<Found[]> =>
    films
      .filter(({ title, names }) =>
        [title, ...Object.values(names)].some((name) =>
          wordsOf(query).every((word) => wordsOf(name).some((other) => other.startsWith(word))),
        ),
      )
      .map(({ id, title, year, votes, names, language: original }) => ({
        id,
        title: names[language] ?? title,
        originalTitle: names[original] ?? title,
        language: original,
        year,
        countries: [],
        votes,
      }));

const film = (id: number, title: string, year: number, votes: number, names = {}, language = 'en') => ({
  id,
  title,
  year,
  votes,
  names,
  language,
});

it.each(FILM_ROWS)('finds the film that "$name" means', async ({ name, film: key }) => {
  const found = await identifyTitle(readTitleName(name), searchIn(Object.values(FILMS)), 'en');
  expect(found?.film.id).toBe(key ? FILMS[key].id : undefined);
});

const FROZEN = [film(1, 'Frozen', 2013, 16_000), film(2, 'Frozen', 2010, 2000)];
const MISSIONS = [
  film(3, 'Mission: Impossible', 1996, 9000),
  film(4, 'Mission: Impossible - Fallout', 2018, 8000),
];
const HEIST = [film(5, 'Money Heist', 2017, 18_000, { es: 'La Casa de Papel' }, 'es')];

const UP = [film(6, 'Up', 2009, 20_000), film(7, 'Up', 1984, 199)];

it.each<[name: string, films: FilmFacts[], id: number | undefined, isGuess?: boolean]>([
  // The far better known one, unless the year says otherwise.
  ['Frozen', FROZEN, 1, true],
  ['Frozen (2010)', FROZEN, 2, false],
  ['Frozen (2011)', FROZEN, 2, false],
  ['Frozen (1999)', FROZEN, undefined],
  // Hardly anybody knows the other one.
  ['Up', UP, 6, false],
  ['Mission Impossible (Fallout)', MISSIONS, 4, false],
  ['Mission Impossible (Unknown)', MISSIONS, undefined],
  ['Mission Impossible (Unknown) (1996)', MISSIONS, 3, false],
  ['Money Heist (La Casa de Papel)', HEIST, 5, false],
])(
  'takes "%s" for the right one of its namesakes, and says when it guesses',
  async (name, films, id, isGuess) => {
    const found = await identifyTitle(readTitleName(name), searchIn(films), 'en');
    expect([found?.film.id, found?.isGuess]).toEqual([id, isGuess]);
  },
);
