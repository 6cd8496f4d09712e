import { FILM_GENRES, SERIES_GENRES } from '../../world.ts';
import { FILM_LANGUAGES } from './marks.ts';

export interface Category {
  id: number;
  name: string;
}

const FIRST_FILM_CATEGORY = 200;
const FIRST_SERIES_CATEGORY = 400;
const LANGUAGE_STEP = 20;
export const ADULT_FILMS = 390;
export const FILMS_IN_4K = 391;
/** Appears some time after the start, with films that were in the other one before. */
export const MORE_ADULT_FILMS = 393;

const FORMS = [
  (text: string) => `FR| ${text.toUpperCase()}`,
  (text: string) => `|EN| ${text.toUpperCase()} !!!`,
  (text: string) => `ES - ${text} (HD)`,
  (text: string) => `PT • ${text}`,
  (text: string) => `AR | ${text}`,
];

const filmGenres = Object.entries(FILM_GENRES);
const seriesGenres = Object.entries(SERIES_GENRES);

const categoriesOf = (first: number, genres: typeof filmGenres, ending: string): Category[] =>
  FILM_LANGUAGES.flatMap((language, at) =>
    genres.map(([, names], genre) => ({
      id: first + at * LANGUAGE_STEP + genre,
      name: FORMS[at]!(language === 'ar' ? `${names.ar} | ${names.en}${ending}` : names[language] + ending),
    })),
  );

export const filmCategories: Category[] = [
  { id: FILMS_IN_4K, name: '★ 4K UHD ★' },
  ...categoriesOf(FIRST_FILM_CATEGORY, filmGenres, ''),
  // An empty category that serves as a heading, as in real lists.
  { id: 392, name: '▬▬▬ VIP ▬▬▬' },
  { id: ADULT_FILMS, name: 'XXX | FOR ADULTS' },
  { id: MORE_ADULT_FILMS, name: 'XXX | FOR ADULTS 4K' },
];
export const seriesCategories = categoriesOf(FIRST_SERIES_CATEGORY, seriesGenres, ' SERIES');

export const filmCategory = (language: number, genreId: number) =>
  FIRST_FILM_CATEGORY + language * LANGUAGE_STEP + placeOf(filmGenres, genreId);
export const seriesCategory = (language: number, genreId: number) =>
  FIRST_SERIES_CATEGORY + language * LANGUAGE_STEP + placeOf(seriesGenres, genreId);

const placeOf = (genres: typeof filmGenres, genreId: number) =>
  genres.findIndex(([id]) => Number(id) === genreId);
