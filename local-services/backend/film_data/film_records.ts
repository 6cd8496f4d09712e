/*
 * Turns TMDB's loosely typed JSON into the records that the backend works with. A row passes
 * through readSummary, which decides whether it counts as a title, and readDetails and readPerson
 * build on its result. A row without its essentials is dropped, while most other missing fields
 * become undefined, zero or an empty list. Nothing is requested or stored here: FilmData hands
 * these readers to the database as callbacks.
 */
import type { TranslatedTitle } from '#text/translated_titles.ts';
import { integerOf, listOf, numberOf, recordOf, trimmedTextOf } from '../../unknown.ts';

type Row = Record<string, unknown>;

export type Kind = 'movie' | 'tv';
/**
 * The number alone is not enough, since a film and a series can have the same one.
 */
export interface TitleId {
  kind: Kind;
  tmdbId: number;
}
export const titleKey = ({ kind, tmdbId }: TitleId) => `${kind}:${tmdbId}`;

/** Drops titles that have occurred before. */
export function distinct<Item extends TitleId>(titles: readonly Item[]) {
  // The first of equal titles stays, in its place. Set.add returns the set, which is truthy, so
  // the filter notes a new title and keeps it in one step.
  const seen = new Set<string>();
  return titles.filter((title) => !seen.has(titleKey(title)) && seen.add(titleKey(title)));
}

export type Summary = NonNullable<ReturnType<typeof readSummary>> & {
  /** Its names in other languages: in all of them for a title that was asked for by itself. */
  translations?: readonly TranslatedTitle[];
};
export type Details = NonNullable<ReturnType<typeof readDetails>>;
export type Person = NonNullable<ReturnType<typeof readPerson>>;

const MOST_CAST = 20;
const MOST_IMAGES = 8;
const MOST_KEYWORDS = 20;
const KEY_JOBS = ['Director', 'Creator', 'Screenplay', 'Writer', 'Original Music Composer'];
/** Documentary, talk show and news. */
const NO_FICTION = [99, 10767, 10763];
/**
 * Matches whole words only: "Self - Host" is no role, while "Selfridge" is one.
 */
const NOT_A_ROLE = /\b(?:(?:him|her)?self|themselves|archive|uncredited)\b/i;

export const rowsOf = (value: unknown) => listOf(value).map(recordOf);

/** Undefined for adult titles and for rows without an id or a name. */
function readSummary(row: Row, kind: Kind) {
  // Films have a title and series a name. An id of 0 counts as none.
  const [tmdbId, title] = [integerOf(row.id), trimmedTextOf(row.title ?? row.name)];
  if (!tmdbId || !title || row.adult === true) return undefined;
  const date = trimmedTextOf(row.release_date ?? row.first_air_date);
  // The year is the start of the date: "2001-01-01" gives 2001, and without a date NaN becomes
  // undefined. Genres come either as plain ids or as objects, and both end as a list of ids.
  return {
    kind,
    tmdbId,
    title,
    originalTitle: trimmedTextOf(row.original_title ?? row.original_name),
    language: trimmedTextOf(row.original_language),
    date,
    year: Number(date?.slice(0, 4)) || undefined,
    overview: trimmedTextOf(row.overview),
    genreIds: listOf(row.genre_ids ?? rowsOf(row.genres).map(({ id }) => id)).flatMap(
      (id) => integerOf(id) ?? [],
    ),
    rating: numberOf(row.vote_average),
    votes: integerOf(row.vote_count) ?? 0,
    popularity: numberOf(row.popularity) ?? 0,
    posterPath: trimmedTextOf(row.poster_path),
    backdropPath: trimmedTextOf(row.backdrop_path),
    countries: listOf(row.origin_country).flatMap((code) => trimmedTextOf(code) ?? []),
  };
}

export const readSummaries = (rows: unknown, kind: Kind) =>
  rowsOf(rows).flatMap((row) => readSummary(row, kind) ?? []);

/**
 * Serves cast, crew, search results and a single person alike. Gender is a place in the list
 * below, so 0 or a number beyond its end gives undefined. A row without a department counts as
 * acting.
 */
export const readMembers = (rows: Row[]) =>
  rows.flatMap((row) => {
    const [id, name] = [integerOf(row.id), trimmedTextOf(row.name)];
    if (!id || !name) return [];
    return {
      id,
      name,
      profilePath: trimmedTextOf(row.profile_path),
      gender: [undefined, 'female', 'male', 'nonbinary'][integerOf(row.gender) ?? 0],
      character: trimmedTextOf(row.character),
      job: trimmedTextOf(row.job),
      department: trimmedTextOf(row.department) ?? 'Acting',
    };
  });

/**
 * Types of release in TMDB's numbers: limited or wide release in cinemas, and release on streaming platforms.
 */
const IN_CINEMAS = [2, 3];
const DIGITAL = 4;

/** Where a film comes out first. Undefined when TMDB does not say. */
function readReleasedIn(releaseDates: unknown): 'cinema' | 'streaming' | undefined {
  // Each country has its own list of releases, and all are merged. Types 3 and 4 together give
  // "cinema", 4 alone "streaming", and 1 alone undefined.
  const releases = rowsOf(recordOf(releaseDates).results).flatMap((country) => rowsOf(country.release_dates));
  const types = new Set(releases.map(({ type }) => integerOf(type) ?? 0));
  if (IN_CINEMAS.some((type) => types.has(type))) return 'cinema';
  return types.has(DIGITAL) ? 'streaming' : undefined;
}

/** Reads a title with its credits, images and videos. `language` has no region. */
export function readDetails(row: Row, kind: Kind, language: string) {
  // The empty object that the database passes for an unknown id ends here as undefined.
  const summary = readSummary(row, kind);
  if (!summary) return undefined;
  const [credits, images, collection, keywords] = [
    recordOf(row.credits),
    recordOf(row.images),
    recordOf(row.belongs_to_collection),
    recordOf(row.keywords),
  ];
  // The creators of a series come apart from its crew. They get a job so that the filter below
  // lets them pass, and go first so that a creator is named as director before anybody from the
  // crew.
  const creators = rowsOf(row.created_by).map((creator) => ({
    ...creator,
    job: 'Creator',
    department: 'Writing',
  }));
  const crew = readMembers([...creators, ...rowsOf(credits.crew)]).filter(({ job = '' }) =>
    KEY_JOBS.includes(job),
  );
  // The order of preference for logos. A language can occur twice, such as "en" for an English
  // film, which readImages evens out.
  const inLanguage = [language, 'en', summary.language, null];
  return {
    ...summary,
    translations: readTranslations(row.translations),
    genres: namesOf(row.genres),
    tagline: trimmedTextOf(row.tagline),
    budget: integerOf(row.budget) || undefined,
    revenue: integerOf(row.revenue) || undefined,
    companies: namesOf(row.production_companies),
    spokenLanguages: namesOf(row.spoken_languages),
    // Films and series have them under different names.
    keywords: namesOf(keywords.keywords ?? keywords.results).slice(0, MOST_KEYWORDS),
    runtime: integerOf(row.runtime ?? listOf(row.episode_run_time)[0]) || undefined,
    seasons: integerOf(row.number_of_seasons),
    nextEpisode: readEpisode(recordOf(row.next_episode_to_air)),
    imdbId: trimmedTextOf(row.imdb_id),
    releasedIn: readReleasedIn(row.release_dates),
    collectionId: integerOf(collection.id),
    collectionName: trimmedTextOf(collection.name),
    cast: readMembers(rowsOf(credits.cast)).slice(0, MOST_CAST),
    crew,
    director: crew.find(({ job }) => job === 'Director' || job === 'Creator')?.name,
    logos: readImages(images.logos, inLanguage),
    // Screens lay the title's logo over these, so pictures without text come first.
    posters: readImages(images.posters, [null, ...inLanguage]),
    backdrops: readImages(images.backdrops, [null, language, 'en']),
    trailerUrl: readTrailer(rowsOf(recordOf(row.videos).results), language),
  };
}

const readTranslations = (translations: unknown): readonly TranslatedTitle[] =>
  rowsOf(recordOf(translations).translations).flatMap(({ iso_639_1, data }) => {
    const { title: nameOfFilm, name } = recordOf(data);
    const [language, title] = [trimmedTextOf(iso_639_1), trimmedTextOf(nameOfFilm ?? name)];
    return language && title ? { language, title } : [];
  });

const namesOf = (rows: unknown) => rowsOf(rows).flatMap(({ name }) => trimmedTextOf(name) ?? []);

function readEpisode(row: Row) {
  const date = trimmedTextOf(row.air_date);
  return date
    ? { date, seasonNumber: integerOf(row.season_number), episodeNumber: integerOf(row.episode_number) }
    : undefined;
}

/** File paths in the order of `languages`. Null stands for a picture without text. */
function readImages(images: unknown, languages: unknown[]) {
  // One pass over all images for each language makes the order: with [null, "fr"], pictures
  // without text precede French ones, however the response sorts them.
  const paths = languages.flatMap((language) =>
    rowsOf(images).flatMap((image) => (image.iso_639_1 === language && trimmedTextOf(image.file_path)) || []),
  );
  // The set keeps a repeated path at its first place. SVG files go before the cut, so that they
  // use up none of the eight places.
  return [...new Set(paths)].filter((path) => !/\.svg$/i.test(path)).slice(0, MOST_IMAGES);
}

function readTrailer(videos: Row[], language: string) {
  const trailers = videos.filter(({ type }) => type === 'Trailer');
  // Trailers in the wanted language come first, then all of them, so that another language can
  // serve. The repetition does no harm, since the first usable one is returned.
  for (const { site, key, url } of [
    ...trailers.filter((video) => video.iso_639_1 === language),
    ...trailers,
  ]) {
    if (site === 'YouTube') return `https://www.youtube.com/watch?v=${encodeURIComponent(String(key))}`;
    // The invented titles are on no video site, so their service gives an address.
    if (typeof url === 'string' && /^https?:\/\//.test(url)) return url;
  }
  return undefined;
}

/** Reads a person with their roles and the titles they made, the most voted first. */
export function readPerson(row: Row) {
  const [member] = readMembers([row]);
  if (!member) return undefined;
  const combined = recordOf(row.combined_credits);
  const roles = rowsOf(combined.cast).filter(({ character }) => !NOT_A_ROLE.test(String(character ?? '')));
  const jobs = rowsOf(combined.crew).filter(({ job }) => KEY_JOBS.includes(String(job)));
  // Some play in what they direct.
  const today = new Date().toISOString();
  // Keyed like "movie 1", because films and series can share an id. When somebody had several of
  // these jobs on one title, the last in the list stays.
  const jobIn = new Map(jobs.map(({ media_type, id, job }) => [`${media_type} ${id}`, job]));
  // Roles precede jobs so that distinct keeps the entry with the character, which also gets the
  // job here. Without a poster, a film dated 2999-01-01 stays, while one dated 2001-01-01 or not
  // at all goes. A bare date sorts before a timestamp of the same day, so a film of today counts
  // as out.
  const credits = [...roles, ...jobs].flatMap((credit) => {
    const summary = readSummary(credit, credit.media_type === 'tv' ? 'tv' : 'movie');
    if (!summary || summary.genreIds.some((id) => NO_FICTION.includes(id))) return [];
    // Announced films have none so far.
    if (!summary.posterPath && (summary.date ?? '') < today) return [];
    const job = trimmedTextOf(jobIn.get(`${credit.media_type} ${credit.id}`));
    return { ...summary, character: trimmedTextOf(credit.character), job };
  });
  return {
    ...member,
    department: trimmedTextOf(row.known_for_department) ?? 'Acting',
    biography: trimmedTextOf(row.biography),
    birthday: trimmedTextOf(row.birthday),
    deathday: trimmedTextOf(row.deathday),
    placeOfBirth: trimmedTextOf(row.place_of_birth),
    credits: distinct(credits).sort((a, b) => b.votes - a.votes),
  };
}
