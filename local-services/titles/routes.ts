/*
 * Answers JSON requests about films, series, people and collections with data from world.ts. A
 * request first passes the key check; then its handler looks up a title or person, or picks a
 * list, and the describe functions turn it into records in the language asked for. The short
 * record from describe is the base for lists, collections, people's credits and the full record.
 * Lookups that find nothing throw NotFound, which the error handler turns into a 404. Apart from
 * the search object, made once per call of titleRoutes, nothing is kept here between requests.
 */
import { type Context, Hono } from 'hono';
import { DAY_MS } from '../durations.ts';
import { LANGUAGES, type Language } from '../words.ts';
import {
  airedSeasons,
  birthdayOf,
  castOf,
  collectionParts,
  directorOf,
  episodeDate,
  FILM_GENRES,
  isReleased,
  type Person,
  personById,
  pick,
  SERIES_GENRES,
  stillPath,
  type Title,
  titleById,
  titlesWith,
} from '../world.ts';
import { biographyOf, COMPANIES, KEYWORDS, taglineOf } from './blurbs.ts';
import { discover, releaseTypeOf, wellKnown } from './charts.ts';
import { overviewOf } from './overviews.ts';
import { findPeople, TitleSearch } from './search.ts';

const PAGE = 20;
const WEEK_MS = 7 * DAY_MS;

/** Film and series data of this world in the published form, below "/3". */
export function titleRoutes(key: string, trailerUrl?: () => string) {
  const search = new TitleSearch();
  // Throws instead of returning null, so handlers can use the title without a check of their own.
  const asked = (context: Context) => {
    const title = titleById(kindOf(context), Number(context.req.param('id')));
    if (!title) throw new NotFound();
    return title;
  };
  // Makes a handler out of a function that chooses titles. That function returns the full list, in
  // its final order, and only the page asked for is described.
  const list = (choose: (context: Context) => Title[]) => (context: Context) => {
    const titles = choose(context);
    // A missing or unreadable page becomes NaN and then 1, as does 0. "2.7" counts as 2, and
    // negative numbers are raised to 1. A page past the end gives empty results with the same
    // totals.
    const page = Math.max(1, Math.trunc(Number(context.req.query('page'))) || 1);
    const language = languageOf(context);
    return context.json({
      page,
      results: titles.slice((page - 1) * PAGE, page * PAGE).map((title) => describe(title, language)),
      total_pages: Math.ceil(titles.length / PAGE),
      total_results: titles.length,
    });
  };
  // Other titles of the same kind that carry this title's first genre. The order is a shuffle
  // seeded with the title's index, so it differs between titles but stays put from page to page.
  const like = (context: Context) => {
    const title = asked(context);
    return wellKnown(title.kind)
      .filter((other) => other.index !== title.index && other.genreIds.includes(title.genreIds[0]!))
      .sort((a, b) => pick(1000, title.index, a.index) - pick(1000, title.index, b.index));
  };
  const bestRated = (context: Context) => wellKnown(kindOf(context)).sort((a, b) => b.rating - a.rating);
  const trending = (context: Context) => {
    // Whole weeks since the start of 1970, as the seed of the shuffle. The order holds for a week
    // and then changes at once for everyone.
    const week = Math.floor(Date.now() / WEEK_MS);
    return wellKnown(kindOf(context)).sort((a, b) => pick(1000, week, a.index) - pick(1000, week, b.index));
  };

  return new Hono()
    .onError((error, context) => {
      // Only a failed lookup becomes a 404; other errors are thrown on.
      if (!(error instanceof NotFound)) throw error;
      const status_message = 'The resource you requested could not be found.';
      return context.json({ success: false, status_code: 34, status_message }, 404);
    })
    .use(async (context, next) => {
      // Registered ahead of the routes, so a request with another key, or with none, gets the 401
      // and reaches no handler.
      if (context.req.query('api_key') === key) return next();
      const status_message = 'Invalid API key: You must be granted a valid key.';
      return context.json({ success: false, status_code: 7, status_message }, 401);
    })
    .get('/:kind{movie|tv}/top_rated', list(bestRated))
    .get(
      '/discover/:kind{movie|tv}',
      list((context) => discover(kindOf(context), context.req.query())),
    )
    .get('/genre/:kind{movie|tv}/list', (context) => {
      // Object keys come back as text, hence the conversion of each id to a number below.
      const genres = Object.entries(kindOf(context) === 'movie' ? FILM_GENRES : SERIES_GENRES);
      return context.json({
        genres: genres.map(([id, names]) => ({ id: Number(id), name: names[languageOf(context)] })),
      });
    })
    .get('/trending/:kind{movie|tv}/:window', list(trending))
    .get(
      '/search/:kind{movie|tv}',
      list((context) => search.find(kindOf(context), context.req.query('query') ?? '')),
    )
    .get(
      '/search/multi',
      list((context) => search.findAll(context.req.query('query') ?? '')),
    )
    .get('/search/person', (context) => {
      // There is no paging for people: the first 20 matches are the whole answer, and the total
      // counts just these.
      const people = findPeople(context.req.query('query') ?? '').slice(0, PAGE);
      const results = people.map(({ tmdbId: id, name, profilePath }) => ({
        id,
        name,
        profile_path: profilePath,
      }));
      return context.json({ page: 1, results, total_pages: 1, total_results: results.length });
    })
    .get('/:kind{movie|tv}/:id/recommendations', list(like))
    .get('/:kind{movie|tv}/:id/similar', list(like))
    .get('/:kind{movie|tv}/:id/credits', (context) => context.json(describeCredits(asked(context))))
    .get('/tv/:id/aggregate_credits', (context) => {
      const { cast, crew, id } = describeCredits(asked(context));
      // Same cast as in the plain credits, but the character moves into a list of roles that holds
      // one entry.
      const withRoles = cast.map(({ character, ...actor }) => ({ ...actor, roles: [{ character }] }));
      return context.json({ id, cast: withRoles, crew });
    })
    .get('/tv/:id/season/:number', (context) => {
      const season = describeSeason(asked(context), Number(context.req.param('number')), languageOf(context));
      return context.json(season);
    })
    .get('/:kind{movie|tv}/:id', (context) => {
      const [title, language] = [asked(context), languageOf(context)];
      // Comma separated, as in "credits,videos". Parts not named are not computed, because
      // spreading false adds no field, and trailerUrl is called only when videos are wanted.
      const more = context.req.query('append_to_response')?.split(',') ?? [];
      return context.json({
        ...describeWhole(title, language),
        ...(more.includes('credits') && { credits: describeCredits(title) }),
        ...(more.includes('images') && { images: describeImages(title) }),
        ...(more.includes('keywords') && { keywords: describeKeywords(title) }),
        ...(more.includes('release_dates') && { release_dates: describeReleases(title) }),
        ...(more.includes('translations') && { translations: describeTranslations(title) }),
        ...(more.includes('videos') && { videos: { results: describeVideos(title, trailerUrl?.()) } }),
      });
    })
    .get('/collection/:id', (context) => {
      const [id, language] = [Number(context.req.param('id')), languageOf(context)];
      const parts = collectionParts(id);
      // The collection has no record of its own: its first part lends it name, poster and
      // backdrop. An id without parts is answered as not found.
      const [first] = parts;
      if (!first) throw new NotFound();
      const { names, backdropPath } = first;
      return context.json({
        id,
        name: names[language],
        poster_path: posterIn(first, language),
        backdrop_path: backdropPath,
        parts: parts.map((part) => describe(part, language)),
      });
    })
    .get('/person/:id', (context) => {
      const person = personById(Number(context.req.param('id')));
      if (!person) throw new NotFound();
      return context.json(describePerson(person, languageOf(context)));
    });
}

/**
 * A class of its own lets the error handler tell a failed lookup from other errors, however deep
 * in the describe functions it was thrown.
 */
class NotFound extends Error {}

/**
 * Everything but "movie" counts as "tv", a missing parameter included. The routes that spell out
 * "/tv/" depend on this, as they have no kind parameter.
 */
const kindOf = (context: Context): Title['kind'] => (context.req.param('kind') === 'movie' ? 'movie' : 'tv');

/**
 * Only the first two letters count, so "fr-CA" is read as "fr". Missing or unknown languages
 * become English.
 */
function languageOf(context: Context): Language {
  const asked = context.req.query('language')?.slice(0, 2);
  return LANGUAGES.find((language) => language === asked) ?? 'en';
}

/** Distributors print a poster for each language. */
const posterIn = ({ posterPath, originalLanguage }: Title, language: Language) =>
  language === originalLanguage ? posterPath : posterPath.replace('.jpg', `${language}.jpg`);

function describe(title: Title, language: Language) {
  const [name, original] = [title.names[language], title.names[title.originalLanguage]];
  const names =
    title.kind === 'movie'
      ? { title: name, original_title: original, release_date: title.releaseDate }
      : {
          name,
          original_name: original,
          first_air_date: title.releaseDate,
        };
  // Nobody has seen what is still to come.
  const isRated = isReleased(title);
  // Popularity is a fortieth of the votes, rounded to one decimal: 1250 votes give 31.25 and then
  // 31.3. Unlike the rating, it is also given for titles still to come.
  return {
    adult: false,
    id: title.tmdbId,
    media_type: title.kind,
    ...names,
    original_language: title.originalLanguage,
    origin_country: [title.country],
    overview: overviewOf(title, language),
    genre_ids: title.genreIds,
    popularity: Math.round((title.votes / 40) * 10) / 10,
    vote_average: isRated ? title.rating : 0,
    vote_count: isRated ? title.votes : 0,
    poster_path: posterIn(title, language),
    backdrop_path: title.backdropPath,
  };
}

function describeWhole(title: Title, language: Language) {
  const genres = title.kind === 'movie' ? FILM_GENRES : SERIES_GENRES;
  // The full record lists its genres as objects with names and carries no media type, so both
  // fields are taken out of the short one.
  const { genre_ids, media_type: _, ...about } = describe(title, language);
  const [first] = title.collectionId === null ? [] : collectionParts(title.collectionId);
  // Shows the seasons that have aired, but at least the first, so a series yet to start does not
  // appear without seasons.
  const seasons = title.seasons.slice(0, Math.max(1, airedSeasons(title).length));
  // Money is derived from votes and rating. With 1000 votes at 7.5, the budget is 12,000,000 and
  // the revenue 7500 * 5000 = 37,500,000.
  const specific =
    title.kind === 'movie'
      ? {
          runtime: title.runtimeMinutes,
          budget: title.votes * 12_000,
          revenue: Math.round(title.votes * title.rating) * 5000,
          belongs_to_collection: first ? { id: title.collectionId, name: first.names[language] } : null,
        }
      : {
          episode_run_time: [title.runtimeMinutes],
          next_episode_to_air: describeNextEpisode(title, language),
          number_of_seasons: seasons.length,
          number_of_episodes: seasons.reduce((sum, episodes) => sum + episodes, 0),
          seasons: seasons.map((episodes, n) => ({ season_number: n + 1, episode_count: episodes })),
        };
  // The genre lookup expects every id of the title in the table of its own kind; an id from the
  // other table alone would throw here.
  return {
    ...about,
    tagline: taglineOf(title, language),
    genres: genre_ids.map((id) => ({ id, name: genres[id]![language] })),
    production_companies: [{ name: COMPANIES[pick(COMPANIES.length, title.index, 82)] }],
    spoken_languages: [{ name: spokenName(title.originalLanguage), iso_639_1: title.originalLanguage }],
    ...specific,
  };
}

/**
 * Each language is named in itself, so "fr" gives "français".
 */
const spokenName = (language: Language) => new Intl.DisplayNames(language, { type: 'language' }).of(language);

function describeKeywords(title: Title) {
  const first = pick(KEYWORDS.length, title.index, 83);
  // Three keywords at fixed distances, wrapping round at the end of the list. They differ from
  // each other as long as the list has more than 11 entries: with 12 and a start at 10, the places
  // are 10, 3 and 9.
  const names = [0, 5, 11].map((step) => ({ name: KEYWORDS[(first + step) % KEYWORDS.length] }));
  // Films have their keywords under one name and series under another, so readers must know the
  // kind.
  return title.kind === 'movie' ? { keywords: names } : { results: names };
}

function describeCredits(title: Title) {
  const director = directorOf(title);
  return {
    id: title.tmdbId,
    cast: castOf(title).map(({ person, character }, order) => ({ ...nameOf(person), character, order })),
    crew: [{ ...nameOf(director), job: 'Director', department: 'Directing' }],
  };
}

const nameOf = (person: Person) => ({
  id: person.tmdbId,
  name: person.name,
  gender: person.gender === 'female' ? 1 : 2,
  known_for_department: person.department,
  profile_path: person.profilePath,
});

function describeImages(title: Title) {
  const picture = (file_path: string, iso_639_1: string | null) => {
    return { file_path, iso_639_1, vote_average: 5, vote_count: 3 };
  };
  // Each language gets its logo and poster through a code put before the file ending. The extra
  // poster with "xx" has no language: pictures.ts draws it as the bare scene.
  return {
    logos: LANGUAGES.map((code) => picture(title.logoPath.replace('.png', `${code}.png`), code)),
    posters: [
      ...LANGUAGES.map((code) => picture(posterIn(title, code), code)),
      picture(title.posterPath.replace('.jpg', 'xx.jpg'), null),
    ],
    backdrops: [picture(title.backdropPath, null)],
  };
}

const describeReleases = ({ index, country, releaseDate }: Title) => {
  // The date gets midnight in UTC added, since this list gives full timestamps where other records
  // give plain dates.
  const release = { type: releaseTypeOf(index), release_date: `${releaseDate}T00:00:00.000Z` };
  return { results: [{ iso_3166_1: country, release_dates: [release] }] };
};

const describeTranslations = ({ kind, names }: Title) => ({
  translations: LANGUAGES.map((code) => ({
    iso_639_1: code,
    data: kind === 'movie' ? { title: names[code] } : { name: names[code] },
  })),
});

/** Four titles in five have a trailer. They are on no video site, so the entry carries an address. */
const describeVideos = (title: Title, url: string | undefined) =>
  url && title.index % 5 !== 4 ? [{ type: 'Trailer', site: 'Demo', iso_639_1: 'en', url }] : [];

function describeSeason(title: Title, number: number, language: Language) {
  // The array holds episode counts, with season 1 at place 0. Season 0, a season past the end or a
  // number that cannot be read finds nothing and ends as 404.
  const count = title.seasons[number - 1];
  if (!count) throw new NotFound();
  // The overview number joins season and episode: season 2, episode 3 gives 43. Numbers stay
  // distinct while seasons have at most 20 episodes, as season 1 then ends at 40 and season 2
  // starts at 41.
  const episodes = Array.from({ length: count }, (_, at) => {
    return {
      episode_number: at + 1,
      season_number: number,
      name: `${at + 1}`,
      overview: overviewOf(title, language, number * 20 + at + 1),
      air_date: episodeDate(title, number, at + 1),
      runtime: title.runtimeMinutes,
      still_path: stillPath(title, number, at + 1),
      vote_average: title.rating,
    };
  });
  return { season_number: number, episodes };
}

function describeNextEpisode(title: Title, language: Language) {
  // The Swedish locale writes dates as year-month-day, so they compare as text with the air dates.
  // The day is that of the server's time zone.
  const today = new Date().toLocaleDateString('sv');
  const episodes = title.seasons.flatMap((_, at) => describeSeason(title, at + 1, language).episodes);
  // Relies on the episodes being in order of airing. One that airs today still counts as next, and
  // null means that none is left.
  return episodes.find(({ air_date }) => air_date >= today) ?? null;
}

function describePerson(person: Person, language: Language) {
  const [titles, birthday] = [titlesWith(person), birthdayOf(person)];
  const isActor = person.department === 'Acting';
  // Actors get the character they play, found by comparing indexes; everyone else is listed as
  // director.
  const credits = titles.map((title) => ({
    ...describe(title, language),
    ...(isActor
      ? { character: castOf(title).find((role) => role.person.index === person.index)?.character }
      : { job: 'Director', department: 'Directing' }),
  }));
  // The credits include titles still to come, while the biography is given only released ones.
  // Either cast or crew is filled, depending on the department.
  return {
    ...nameOf(person),
    biography: biographyOf(
      person,
      birthday,
      titles.filter((title) => isReleased(title)),
      language,
    ),
    birthday,
    deathday: null,
    place_of_birth: person.birthplace,
    combined_credits: { cast: isActor ? credits : [], crew: isActor ? [] : credits },
  };
}
