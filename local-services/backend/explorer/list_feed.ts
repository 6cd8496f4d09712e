import type * as Api from '#api/index.ts';
import type { Texts } from '../../words.ts';
import type { Playlist } from '../playlists.ts';
import type { TitleLooks } from '../provider_clients/provider_client.ts';
import { describeTheme, isRanking, THEMES } from './curated_lists.ts';
import type { HeroFacts } from './hero_facts.ts';
import { type Highlight, type ListHighlights, withoutTwins } from './list_highlights.ts';

const NEW_IN_PLAYLIST: Texts = {
  en: 'New in your playlist',
  fr: 'Nouveau dans votre playlist',
  es: 'Nuevo en tu lista',
  pt: 'Novo na sua playlist',
  ar: 'جديد في قائمتك',
};
const HEROES = 5;
/** A series that is running counts as new with each of its episodes. */
const MOST_SERIES_AMONG_HEROES = 2;
const ROW_LENGTH = 20;
const FEWEST_IN_COLLECTION = 4;
const COVERS_APART = 3;

/** The home of a playlist without film data, made of what the playlist itself says of its titles. */
export async function buildListFeed(
  playlist: Playlist,
  highlights: ListHighlights,
  heroFacts: HeroFacts,
  language: keyof Texts,
): Promise<Api.Feed> {
  const newest = highlights.titles('newest', ['movie', 'tv'], language);
  const series = newest.filter(({ kind }) => kind === 'tv').slice(0, MOST_SERIES_AMONG_HEROES);
  const heroTitles = newest
    .filter((title) => title.kind === 'movie' || series.includes(title))
    .slice(0, HEROES);
  const areHeroesKnown = await heroFacts.load(playlist, heroTitles);
  const heroes = heroTitles.map((title) =>
    describeHero(playlist, { ...title, ...heroFacts.of(playlist, title) }, language),
  );
  const describeAll = (titles: readonly Highlight[]) =>
    titles.slice(0, ROW_LENGTH).map((title, at) => ({ ...describe(playlist, title), rank: at + 1 }));
  const best = withoutTwins(highlights.titles('best', ['movie', 'tv'], language), heroTitles);
  const pictured = best.filter(({ picture }) => picture);
  // Some lists have no pictures at all.
  const featured = (pictured.length > 0 ? pictured : best).slice(0, ROW_LENGTH);
  const films = highlights.titles('newest', ['movie'], language);
  return {
    isPartial: !areHeroesKnown,
    hero: heroes[0],
    heroes,
    trending: describeAll(featured),
    newReleases: describeAll(withoutTwins(films, [...heroTitles, ...featured])),
    lists: collections(highlights, language).map(({ titles, ...about }, displayOrder) => ({
      ...about,
      source: 'PLAYLIST',
      displayOrder,
      isActive: true,
      backdropUrl: coverOf(titles, featured.slice(0, COVERS_APART)),
      items: describeAll(titles),
    })),
    favoriteActors: [],
    forYou: { items: [] },
    tonight: [],
  };
}

const collections = (highlights: ListHighlights, language: keyof Texts) =>
  THEMES.map((theme) => {
    const { kind, genre, decade } = theme;
    const shelf = genre ? (`genre ${genre}` as const) : decade ? (`decade ${decade}` as const) : 'best';
    const titles = highlights.titles(shelf, [kind], language);
    if (!isRanking(theme)) return { theme, titles };
    // M3U lists have no ratings, so nobody knows their greatest films.
    const rated = titles.filter(({ rating }) => rating).slice(0, ROW_LENGTH);
    return { theme, titles: rated.sort((a, b) => b.rating! - a.rating!) };
  })
    .filter(({ titles }) => titles.length >= FEWEST_IN_COLLECTION)
    .map(({ theme, titles }) => ({ ...describeTheme(theme, language), titles }));

function describeHero(
  playlist: Playlist,
  title: Highlight & Partial<TitleLooks>,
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

/** The greatest films also begin the featured ones, and two equal pictures look like a mistake. */
function coverOf(titles: readonly Highlight[], seen: readonly Highlight[]) {
  const { backdrop, picture } = withoutTwins(titles, seen).find((title) => title.picture) ?? {};
  return backdrop ?? picture;
}

export const describe = (playlist: Playlist, title: Highlight) =>
  ({
    // A bare number would be taken for a TMDB id.
    id: `listed_${title.kind}_${title.streamId}`,
    title: title.title,
    type: title.kind === 'tv' ? ('SERIES' as const) : ('MOVIE' as const),
    year: title.year?.toString(),
    rating: title.rating,
    genres: title.genres.map(String),
    overview: title.plot,
    imageUrl: title.picture,
    backdropUrl: title.backdrop,
    availabilityStatus: 'AVAILABLE' as const,
    streamId: title.streamId,
    playlistId: playlist.id,
    quality: title.quality,
  }) satisfies Api.TitleCard;
