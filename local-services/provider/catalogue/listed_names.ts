import type { Language } from '../../words.ts';
import { film } from '../../world.ts';
import { filmCategory } from './categories.ts';
import type { FilmStream } from './films.ts';
import type { LiveStream } from './live.ts';
import { FILM_LANGUAGES } from './marks.ts';

/** Names in place of the invented ones. A catalogue with them has no ids of a film database. */
export interface ListedNames {
  films: readonly { name: string; title: string; year: number; language: Language }[];
  /** The streams of each channel. */
  channels: readonly (readonly string[])[];
}

/** The film of this number. What its name does not say comes from an invented one. */
export function namedFilm({ films }: ListedNames, number: number): FilmStream | null {
  const listed = films[number];
  if (!listed) return null;
  const { name, title, year, language } = listed;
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
    title: {
      ...invented,
      names: { fr: title, en: title, es: title, pt: title, ar: title },
      year,
      releaseDate: `${year}-06-01`,
      // The invented poster shows the invented name.
      posterPath: invented.backdropPath,
    },
  };
}

export function namedChannel({ channels }: ListedNames, stream: LiveStream): LiveStream {
  const streams = stream.channel && channels[stream.channel.index];
  const name = streams?.[(stream.number - 1) % streams.length];
  return name ? { ...stream, name } : stream;
}
