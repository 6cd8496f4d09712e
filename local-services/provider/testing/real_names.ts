import { CHANNELS, HABITS } from '#text/testing/real_channels.ts';
import { FILMS, type FilmFacts } from '#text/testing/real_films.ts';
import type { ListedNames } from '../catalogue/listed_names.ts';

/** So many films are listed in English and in French. The others are listed once. */
export const FILMS_LISTED_TWICE = 17;

const films: readonly FilmFacts[] = Object.values(FILMS);
const twice = films
  .filter(({ language, names }) => language === 'en' && names.fr)
  .slice(0, FILMS_LISTED_TWICE);

const listed = (film: FilmFacts) => ({
  ...factsOf(film),
  name: `EN - ${film.title} (${film.year})`,
  title: film.title,
  language: 'en' as const,
});
const listedInFrench = (film: FilmFacts) => ({
  ...factsOf(film),
  name: `FR - ${film.names.fr} (${film.year})`,
  title: film.names.fr!,
  language: 'fr' as const,
});
const factsOf = (film: FilmFacts) => ({
  tmdbId: film.id,
  year: film.year,
  isRepeated: twice.includes(film),
});

/** Well-known films and channels, as real lists name them. `serveRealFilms` knows the facts of the films. */
export const REAL_NAMES: ListedNames = {
  films: [...films.map(listed), ...twice.map(listedInFrench)],
  channels: CHANNELS.map((channel) => HABITS[0]!.map((habit) => habit.replace('*', channel))),
};
