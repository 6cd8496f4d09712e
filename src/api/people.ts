import type { Day, Int, Maybe } from './contract.ts';

export interface Credit {
  id: Int;
  name: string;
  character?: Maybe<string>;
  profileUrl?: Maybe<string>;
  /** female, male or nonbinary */
  gender?: Maybe<string>;
}
/** What the panel beside a running film shows. */
export interface XRay {
  cast: (Credit & { order?: Maybe<Int>; knownFor?: Maybe<string> })[];
  crew: CrewMember[];
  keywords: string[];
  trivia: Trivia[];
  facts: Fact[];
}
export interface CrewMember {
  id?: Maybe<Int>;
  name: string;
  job?: Maybe<string>;
  department?: Maybe<string>;
  profileUrl?: Maybe<string>;
}
export interface Trivia {
  type: string;
  text: string;
}
export interface Fact extends Trivia {
  type: 'award' | 'nomination' | 'basedOn' | 'filmingLocation' | 'setIn' | 'follows' | 'followedBy';
  detail?: Maybe<string>;
  year?: Maybe<Int>;
  ceremony?: Maybe<string>;
}

interface PersonCredit {
  tmdbId: Int;
  title: string;
  type: 'MOVIE' | 'TV';
  year?: Maybe<Int>;
  rating?: Maybe<number>;
  isAvailableInPlaylist: boolean;
}
export interface FilmographyCredit extends PersonCredit {
  /** A complete address. */
  posterPath?: Maybe<string>;
  character?: Maybe<string>;
  /** Whether the playlist has it is still being found out. */
  isChecking: boolean;
  collectionId?: Maybe<Int>;
  collectionName?: Maybe<string>;
  runtime?: Maybe<Int>;
}
export interface SharedFilm extends PersonCredit {
  /** A TMDB path, unlike that of a filmography. */
  posterPath?: Maybe<string>;
  person1Role?: Maybe<string>;
  person2Role?: Maybe<string>;
}
export interface Person {
  name: string;
  photo?: Maybe<string>;
  department: string;
}
export interface Collaborator extends Person {
  id: Int;
  /** The number of titles that both worked on. */
  count: Int;
}

export interface Filmography {
  actor: Actor;
  filmography: FilmographyCredit[];
  topRatedFilms: FilmographyCredit[];
  frequentCollaborators: Collaborator[];
}
export interface Actor {
  name: string;
  photo?: Maybe<string>;
  biography?: Maybe<string>;
  birthday?: Maybe<Day>;
  deathday?: Maybe<Day>;
  placeOfBirth?: Maybe<string>;
  knownForDepartment?: Maybe<string>;
  age?: Maybe<Int>;
}
export interface SharedFilms {
  person1: Person;
  person2: Person;
  sharedFilms: SharedFilm[];
  totalCount: Int;
}

/** People are known by their TMDB ids. */
export interface PeopleCalls {
  'GET /explorer/actor/:id/filmography': { data: Filmography };
  'GET /explorer/shared-films/:one/:other': { data: SharedFilms };
}
