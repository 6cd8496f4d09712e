import { isObject, type Row, realOf, textOf, timeOf, yearOf } from '#core/read_values.ts';
import type { FilmographyCredit, PersonFilmography } from '../records/people.ts';
import type { ReaderContext } from '../records/reader_context.ts';
import { titleKindOf } from '../records/title_kind.ts';
import { entriesOf, releaseDateOf, titleOf } from './tmdb_records.ts';

/** Documentary, talk show and news. */
const EXCLUDED_GENRES = [99, 10767, 10763];
const NOT_A_ROLE = /\b(?:(?:him|her)?self|themselves|archive|uncredited)\b/i;
const MOST_TOP_RATED = 10;

/**
 * Builds a filmography from TMDB's person record with its combined credits. Null when the person has no name.
 */
export function personFilmographyFromTmdb(
  person: Row,
  { artworkUrls }: ReaderContext,
  now = new Date(),
): PersonFilmography | null {
  const name = textOf(person.name);
  if (!name || !Number.isInteger(person.id)) return null;
  const roles = entriesOf(isObject(person.combined_credits) ? person.combined_credits.cast : null).filter(
    (row) => row.adult !== true && !isExcludedCredit(row),
  );
  const number = (value: unknown) => realOf(value) ?? 0;
  const filmography = roles
    .filter((row) => number(row.vote_count) > 50 && (row.poster_path || row.backdrop_path))
    .sort((a, b) => (releaseDateOf(b) ?? '').localeCompare(releaseDateOf(a) ?? ''));
  const topRated = roles
    .filter((row) => row.media_type === 'movie' && row.poster_path && number(row.order) <= 15)
    .filter((row) => number(row.vote_count) > 300 && number(row.vote_average) > 6.5)
    .sort((a, b) => number(b.vote_average) - number(a.vote_average));
  const toCredits = (rows: typeof roles) =>
    rows
      .filter(
        (row, at) =>
          at === rows.findIndex(({ id, media_type }) => id === row.id && media_type === row.media_type),
      )
      .map(
        (row): FilmographyCredit => ({
          tmdbId: row.id,
          kind: titleKindOf(row.media_type),
          title: titleOf(row) ?? '',
          year: yearOf(releaseDateOf(row)),
          posterUrl: artworkUrls.tmdb(row.poster_path, 'w500'),
          backdropUrl: artworkUrls.tmdb(row.backdrop_path, 'w1280'),
          rating: realOf(row.vote_average),
          character: textOf(row.character),
          isAvailableInPlaylist: false,
          isChecking: false,
          collectionId: null,
          collectionName: null,
          runtime: null,
        }),
      );
  return {
    actor: {
      name,
      photo: artworkUrls.tmdb(person.profile_path, 'w500'),
      biography: textOf(person.biography),
      birthday: textOf(person.birthday),
      deathday: textOf(person.deathday),
      placeOfBirth: textOf(person.place_of_birth),
      knownForDepartment: textOf(person.known_for_department),
      age: ageOf(timeOf(person.birthday), timeOf(person.deathday) ?? now.getTime()),
    },
    filmography: toCredits(filmography),
    topRatedFilms: toCredits(topRated).slice(0, MOST_TOP_RATED),
    frequentCollaborators: [],
  };
}

const isExcludedCredit = ({ genre_ids, character }: Row) =>
  (Array.isArray(genre_ids) && genre_ids.some((id) => EXCLUDED_GENRES.includes(id))) ||
  NOT_A_ROLE.test(textOf(character) ?? '');

function ageOf(bornAt: number | null, endAt: number) {
  if (bornAt === null) return null;
  const [born, end] = [new Date(bornAt), new Date(endAt)];
  const isBeforeBirthday = (end.getMonth() - born.getMonth() || end.getDate() - born.getDate()) < 0;
  return end.getFullYear() - born.getFullYear() - (isBeforeBirthday ? 1 : 0);
}
