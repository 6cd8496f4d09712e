import type { Feed, Hero } from '#api/feed.ts';
import type { TitleCard } from '#api/titles.ts';
import type { Texts } from '../../words.ts';
import type { Playlist } from '../playlists.ts';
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

/** The home of a playlist without film data, made of what the playlist itself says of its titles. */
export async function buildListFeed(
  playlist: Playlist,
  highlights: ListHighlights,
  heroFacts: HeroFacts,
  language: keyof Texts,
): Promise<Feed> {
  const newest = highlights.titles('newest', ['movie', 'tv'], language);
  const series = newest.filter(({ kind }) => kind === 'tv').slice(0, MOST_SERIES_AMONG_HEROES);
  const heroTitles = newest
    .filter((title) => title.kind === 'movie' || series.includes(title))
    .slice(0, HEROES);
  await heroFacts.load(playlist, heroTitles);
  const heroes = heroTitles.map((title): Hero => {
    const { plot = title.plot, backdrop = title.backdrop, minutes } = heroFacts.of(playlist, title) ?? {};
    const { imageUrl, rating, ...card } = describe(playlist, title);
    return {
      ...card,
      type: title.kind,
      themeLabel: NEW_IN_PLAYLIST[language],
      description: plot ?? '',
      posterUrl: imageUrl,
      backdropUrl: backdrop,
      tmdbRating: rating,
      runtimeMinutes: minutes,
      personalized: false,
      isAvailableInPlaylist: true,
    };
  });
  const describeAll = (titles: readonly Highlight[]) =>
    titles.slice(0, ROW_LENGTH).map((title, at) => ({ ...describe(playlist, title), rank: at + 1 }));
  const best = withoutTwins(highlights.titles('best', ['movie', 'tv'], language), heroTitles);
  return {
    hero: heroes[0],
    heroes,
    trending: describeAll(best),
    lists: collections(highlights, language).map(({ titles, ...about }, displayOrder) => ({
      ...about,
      source: 'PLAYLIST',
      displayOrder,
      isActive: true,
      backdropUrl: titles.find(({ backdrop }) => backdrop)?.backdrop,
      items: describeAll(titles),
    })),
    favoriteActors: [],
    forYou: { items: [] },
    tonight: [],
  };
}

const collections = (highlights: ListHighlights, language: keyof Texts) =>
  THEMES.flatMap((theme) => {
    const { kind, genre, decade } = theme;
    const shelf = genre ? (`genre ${genre}` as const) : decade ? (`decade ${decade}` as const) : 'best';
    const titles = highlights
      .titles(shelf, [kind], language)
      // M3U lists have no ratings, so nobody knows their greatest films.
      .filter(({ rating }) => rating || !isRanking(theme));
    return titles.length < FEWEST_IN_COLLECTION ? [] : [{ ...describeTheme(theme, language), titles }];
  });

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
  }) satisfies TitleCard;
