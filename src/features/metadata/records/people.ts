/*
 * Reads a person's page, and the films that two people share, from untyped backend JSON. Both
 * readers pass each film row through `readCredit` and put their own fields on top, and both build
 * people with `readPerson`. The main actor is read separately, because that profile has more
 * fields, a larger photo and a translated fallback name. `normalizeTitleKey` works on its own and
 * reduces a title to lower-case letters and digits for comparison.
 */
import type * as Api from '#api/index.ts';
import { objectsOf, positiveIntOf, realOf, rowOf, textOf, wholeNumberOf, yearOf } from '#core/read_values.ts';
import type { KnownTitle } from '#core/titles.ts';
import { type ReaderContext, unknownActor, unknownTitle } from './reader_context.ts';
import { titleKindOf } from './title_kind.ts';

export interface PersonFilmography {
  /** The backend did not answer, so this lacks what only the backend knows. */
  readonly isPartial?: boolean;
  readonly actor: PersonProfile;
  readonly filmography: readonly FilmographyCredit[];
  readonly topRatedFilms: readonly FilmographyCredit[];
  readonly frequentCollaborators: readonly FrequentCollaborator[];
}

export interface PersonProfile {
  readonly name: string;
  readonly photo: string | null;
  readonly biography: string | null;
  /** A calendar day such as "1970-06-15"; read it with `timeOf`. */
  readonly birthday: string | null;
  readonly deathday: string | null;
  readonly placeOfBirth: string | null;
  readonly knownForDepartment: string | null;
  /**
   * Taken from the backend as it is, not worked out from `birthday` and `deathday`.
   */
  readonly age: number | null;
}

interface Credit extends KnownTitle {
  readonly rating: number | null;
  /**
   * False also when the backend said nothing, so "not in the playlist" and "not known" look the
   * same here.
   */
  readonly isAvailableInPlaylist: boolean;
}

export interface FilmographyCredit extends Credit {
  readonly character: string | null;
  /** The backend is still matching the title against the playlist. */
  readonly isChecking: boolean;
  readonly collectionId: number | null;
  readonly collectionName: string | null;
  readonly runtime: number | null;
}

export interface FrequentCollaborator extends SharedFilmsPerson {
  /**
   * Falls back to 0, so collaborators without a readable id share that value. Do not rely on it as
   * a unique key.
   */
  readonly id: number;
  readonly count: number;
}

export interface SharedFilms {
  readonly person1: SharedFilmsPerson;
  readonly person2: SharedFilmsPerson;
  readonly sharedFilms: readonly SharedFilm[];
  /**
   * As the backend reports it, so it may differ from the length of `sharedFilms`.
   */
  readonly totalCount: number;
}
export interface SharedFilmsPerson {
  readonly name: string;
  readonly photo: string | null;
  /**
   * Falls back to the fixed English word "Acting", which does not pass through the translations.
   */
  readonly department: string;
}
export interface SharedFilm extends Credit {
  readonly person1Role: string | null;
  readonly person2Role: string | null;
}

export function personFilmographyFromJson(
  data: Api.Unread<Api.Filmography>,
  context: ReaderContext,
): PersonFilmography {
  const actor: Api.Unread<Api.Actor> = rowOf(data.actor);
  // Serves both film lists, so a credit has the same shape in each. `isChecking` needs a literal
  // true: the text "true" or the number 1 counts as false.
  const readCredits = (rows: unknown) =>
    objectsOf(rows).map((row: Api.Unread<Api.FilmographyCredit>) => ({
      ...readCredit(row, context),
      character: textOf(row.character),
      isChecking: row.isChecking === true,
      collectionId: wholeNumberOf(row.collectionId),
      collectionName: textOf(row.collectionName),
      runtime: wholeNumberOf(row.runtime),
    }));
  return {
    actor: {
      name: textOf(actor.name) ?? unknownActor(context),
      photo: context.artworkUrls.tmdb(actor.photo, 'w500'),
      biography: textOf(actor.biography),
      birthday: textOf(actor.birthday),
      deathday: textOf(actor.deathday),
      placeOfBirth: textOf(actor.placeOfBirth),
      knownForDepartment: textOf(actor.knownForDepartment),
      age: wholeNumberOf(actor.age),
    },
    filmography: readCredits(data.filmography),
    topRatedFilms: readCredits(data.topRatedFilms),
    frequentCollaborators: objectsOf(data.frequentCollaborators).map((row: Api.Unread<Api.Collaborator>) => ({
      ...readPerson(row, context),
      id: wholeNumberOf(row.id) ?? 0,
      count: wholeNumberOf(row.count) ?? 0,
    })),
  };
}

export function parseSharedFilms(data: Api.Unread<Api.SharedFilms>, context: ReaderContext): SharedFilms {
  // Read before the result is built, because its length stands in for a missing `totalCount`:
  // three films and no count give 3. A reported 0 is kept, since `??` replaces just null and
  // undefined.
  const sharedFilms = objectsOf(data.sharedFilms).map((row: Api.Unread<Api.SharedFilm>) => ({
    ...readCredit(row, context),
    person1Role: textOf(row.person1Role),
    person2Role: textOf(row.person2Role),
  }));
  return {
    person1: readPerson(rowOf(data.person1), context),
    person2: readPerson(rowOf(data.person2), context),
    sharedFilms,
    totalCount: wholeNumberOf(data.totalCount) ?? sharedFilms.length,
  };
}

/**
 * Holds what both kinds of credit have in common; callers spread it and add their own fields. A
 * row without a type becomes a film, because `titleKindOf` treats everything it does not know as
 * one. These credits carry no backdrop, so the field that `KnownTitle` asks for is null.
 */
const readCredit = (
  row: Api.Unread<Api.FilmographyCredit | Api.SharedFilm>,
  context: ReaderContext,
): Credit => ({
  tmdbId: positiveIntOf(row.tmdbId),
  kind: titleKindOf(row.type),
  title: textOf(row.title) ?? unknownTitle(context),
  year: yearOf(row.year),
  posterUrl: context.artworkUrls.tmdb(row.posterPath, 'w500'),
  backdropUrl: null,
  rating: realOf(row.rating),
  isAvailableInPlaylist: row.isAvailableInPlaylist === true,
});

/**
 * An unreadable name becomes an empty text here, not the unknown-actor text that the main profile
 * uses, so a view has to cope with "". Callers that need more, such as the collaborators, spread
 * the result and add to it.
 */
const readPerson = (row: Api.Unread<Api.Person>, { artworkUrls }: ReaderContext): SharedFilmsPerson => ({
  name: textOf(row.name) ?? '',
  photo: artworkUrls.tmdb(row.photo, 'w185'),
  department: textOf(row.department) ?? 'Acting',
});

/** Recognises the title that is playing among a person's credits. Letters of every script count. */
export const normalizeTitleKey = (title: string) => title.toLowerCase().replace(/[^\p{L}\p{Nd}]+/gu, '');
