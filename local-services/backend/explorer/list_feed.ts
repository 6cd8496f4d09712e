/*
 * Builds the feed of a home page from a playlist's own names, pictures, years and ratings. The
 * newest titles become the heroes, the best of the rest the featured row, and the films in neither
 * the new releases, so these three share no title. Collections are drawn from the highlights apart
 * from them and may repeat their titles. Rows are cut to length only after twins have been removed
 * and films and series mixed, so a row is full wherever enough titles are left.
 */
import type * as Api from '#api/index.ts';
import { readTitleName } from '#text/title_names.ts';
import type { Texts } from '../../words.ts';
import type { Playlist } from '../playlists.ts';
import type { TitleLooks } from '../provider_clients/provider_client.ts';
import { describeTheme, isRanking, THEMES } from './curated_lists.ts';
import type { HeroFacts } from './hero_facts.ts';
import type { ListHighlights } from './list_highlights.ts';
import { type OwnTitle, shownNameOf, withoutTwins } from './own_title.ts';

const NEW_IN_PLAYLIST: Texts = {
  en: 'New in your playlist',
  fr: 'Nouveau dans votre playlist',
  es: 'Nuevo en tu playlist',
  pt: 'Novo na sua playlist',
  ar: 'جديد في قائمتك',
};
const HEROES = 5;
const ROW_LENGTH = 20;
const FEWEST_IN_COLLECTION = 4;
/**
 * How many of the first featured titles may not lend their picture to a collection.
 */
const COVERS_APART = 3;

/** The home of a playlist without film data, made of what the playlist itself says of its titles. */
export async function buildListFeed(
  playlist: Playlist,
  highlights: ListHighlights,
  heroFacts: HeroFacts,
  language: keyof Texts,
): Promise<Api.Feed> {
  const heroTitles = newestTitles(highlights, language).slice(0, HEROES);
  // Must finish before of() is asked below; while it reports the facts as not known, the feed goes
  // out as partial.
  const areHeroesKnown = await heroFacts.load(playlist, heroTitles);
  const heroes = heroTitles.map((title) =>
    describeHero(playlist, { ...title, ...heroFacts.of(playlist, title) }, language),
  );
  const newestFilms = highlights.titles('newest', ['movie'], language);
  const describeAll = (titles: readonly OwnTitle[]) =>
    titles.slice(0, ROW_LENGTH).map((title, at) => ({ ...describe(playlist, title), rank: at + 1 }));
  const featured = bestTitles(highlights, language, heroTitles).slice(0, ROW_LENGTH);
  // The greatest films also begin the featured ones, and two equal pictures look like a mistake.
  const covers = featured.slice(0, COVERS_APART);
  // Takes the first title with a backdrop that is neither among the first three featured titles
  // nor the cover of an earlier collection, and notes it for the collections that follow. The
  // result therefore depends on one call for each collection, in the order of display.
  const coverOf = (titles: readonly OwnTitle[]) => {
    const cover = withoutTwins(titles, covers).find(({ backdrop }) => backdrop);
    if (cover) covers.push(cover);
    return cover?.backdrop;
  };
  return {
    isPartial: !areHeroesKnown,
    hero: heroes[0],
    heroes,
    trending: describeAll(featured),
    newReleases: describeAll(withoutTwins(newestFilms, [...heroTitles, ...featured])),
    lists: collections(highlights, language).map(({ titles, ...about }, displayOrder) => ({
      ...about,
      source: '',
      displayOrder,
      isActive: true,
      backdropUrl: coverOf(titles),
      items: describeAll(titles),
    })),
    favoriteActors: [],
    forYou: { items: [] },
    tonight: [],
  };
}

/** For the heroes. */
export const newestTitles = (highlights: ListHighlights, language: keyof Texts) =>
  inTurns(highlights.titles('newest', ['movie'], language), highlights.titles('newest', ['tv'], language));

/** For "Featured", which leaves out `heroes`. */
export const bestTitles = (highlights: ListHighlights, language: keyof Texts, heroes: readonly OwnTitle[]) =>
  inTurns(
    withoutTwins(highlights.titles('best', ['movie'], language), heroes),
    withoutTwins(highlights.titles('best', ['tv'], language), heroes),
  );

/**
 * Every third title is a series, beginning with the second. The two are ranked apart, because M3U lists seldom
 * name the year of a series, and other lists count it as new with each of its episodes.
 */
function inTurns(films: readonly OwnTitle[], series: readonly OwnTitle[]) {
  const mix = (isWanted: (title: OwnTitle) => boolean) => {
    // filter() makes new arrays, so the shift() below empties these and not the lists of the
    // highlights.
    const left = { movie: films.filter(isWanted), tv: series.filter(isWanted) };
    return Array.from({ length: left.movie.length + left.tv.length }, (_, at) => {
      // Three films and two series give film, series, film, film, series. When the kind whose turn
      // it is has run out, the other fills the place: four films and one series give film, series
      // and three films.
      const kinds = at % 3 === 1 ? (['tv', 'movie'] as const) : (['movie', 'tv'] as const);
      return (left[kinds[0]].shift() ?? left[kinds[1]].shift())!;
    });
  };
  // Titles without a picture come after all others, and their turns start again with a film.
  return [...mix(({ picture }) => !!picture), ...mix(({ picture }) => !picture)];
}

const collections = (highlights: ListHighlights, language: keyof Texts) =>
  THEMES.map((theme) => {
    const { kind, genre, decade } = theme;
    // A genre goes before a decade; a theme with neither draws on the best titles.
    const shelf = genre ? (`genre ${genre}` as const) : decade ? (`decade ${decade}` as const) : 'best';
    const titles = highlights.titles(shelf, [kind], language);
    if (!isRanking(theme)) return { theme, titles };
    // M3U lists have no ratings, so nobody knows their greatest films.
    const rated = titles.filter(({ rating }) => rating).slice(0, ROW_LENGTH);
    // filter() and slice() have made a copy, so sorting it leaves the highlights as they are.
    return { theme, titles: rated.sort((a, b) => b.rating! - a.rating!) };
  })
    .filter(({ titles }) => titles.length >= FEWEST_IN_COLLECTION)
    .map(({ theme, titles }) => ({ ...describeTheme(theme, language), titles }));

/**
 * Turns the card into a hero by renaming its picture and rating and replacing its type and genres.
 * A genre text such as "Crime, Drama / Thriller" becomes three genres; only without one do the
 * genres of the filing count.
 */
export function describeHero(
  playlist: Playlist,
  title: OwnTitle & Partial<TitleLooks>,
  language: keyof Texts,
): Api.Hero {
  const { imageUrl, rating, genres, ...card } = describe(playlist, title);
  return {
    ...card,
    type: title.kind,
    genres: title.genre?.split(/\s*[,/|]\s*/) ?? genres,
    themeLabel: NEW_IN_PLAYLIST[language],
    description: title.plot ?? '',
    posterUrl: imageUrl,
    tmdbRating: rating,
    runtimeMinutes: title.minutes,
    personalized: false,
    isAvailableInPlaylist: true,
  };
}

export function describe(playlist: Playlist, title: OwnTitle) {
  // Read only for the quality; the title shown comes from shownNameOf().
  const name = readTitleName(title.name);
  return {
    // A bare number would be taken for a TMDB id.
    id: `listed_${title.kind}_${title.streamId}`,
    title: shownNameOf(title),
    type: title.kind === 'tv' ? ('SERIES' as const) : ('MOVIE' as const),
    year: title.year?.toString(),
    rating: title.rating,
    genres: title.filing.genres.map(String),
    overview: title.plot,
    imageUrl: title.picture,
    backdropUrl: title.backdrop,
    availabilityStatus: 'AVAILABLE' as const,
    streamId: title.streamId,
    playlistId: playlist.id,
    quality: name.quality ?? undefined,
  } satisfies Api.TitleCard;
}
