import type { Language } from '../../words.ts';
import { film, type Title } from '../../world.ts';
import { filmCategory } from './categories.ts';
import type { FilmStream } from './films.ts';
import type { LiveStream } from './live.ts';
import { FILM_LANGUAGES } from './marks.ts';
import type { SeriesEntry } from './series.ts';

/** Names in place of the invented ones. */
export interface ListedNames {
  films: readonly ListedFilm[];
  /** The streams of each channel. */
  channels: readonly (readonly string[])[];
}
interface ListedFilm {
  name: string;
  title: string;
  year: number;
  language: Language;
  tmdbId: number;
  /** The list has the film in another language, too. */
  isRepeated: boolean;
}

/** The film of this number. What its name does not say comes from an invented one. */
export function namedFilm({ films }: ListedNames, number: number): FilmStream | null {
  const listed = films[number];
  if (!listed) return null;
  const { name, title, year, language, tmdbId, isRepeated } = listed;
  const invented = film(number);
  return {
    number,
    name,
    language,
    quality: 'FHD',
    categoryIds: [filmCategory(FILM_LANGUAGES.indexOf(language), invented.genreIds[0]!)],
    container: 'mkv',
    isAdult: false,
    hasPicture: true,
    isRepeated,
    title: {
      ...invented,
      ...picturesOf(invented, number, title, year),
      names: { fr: title, en: title, es: title, pt: title, ar: title },
      tmdbId,
      year,
      releaseDate: `${year}-06-01`,
    },
  };
}

/** A series of such a list. Its name is invented. */
export function listedSeries(entry: SeriesEntry): SeriesEntry {
  const { title, number, language } = entry;
  return { ...entry, title: { ...title, ...picturesOf(title, number, title.names[language], title.year) } };
}

const GONE = '/gone.jpg';

/**
 * The pictures of own lists: upright posters and hardly any wide ones. A fifth of the titles has none, and a
 * fifth has addresses that do not answer.
 */
function picturesOf({ index, backdropPath }: Title, number: number, name: string, year: number) {
  switch (number % 5) {
    case 2:
      return { posterPath: '', backdropPath: '' };
    case 4:
      return { posterPath: GONE, backdropPath: GONE };
    default: {
      const posterPath = `/named/${index}/${year}/${encodeURIComponent(name)}.jpg`;
      return { posterPath, backdropPath: number % 5 === 1 ? backdropPath : '' };
    }
  }
}

export function namedChannel({ channels }: ListedNames, stream: LiveStream): LiveStream {
  const streams = stream.channel && channels[stream.channel.index];
  const name = streams?.[(stream.number - 1) % streams.length];
  return name ? { ...stream, name } : stream;
}
