import type * as Api from '#api/index.ts';
import { GENRES, genresNamedIn } from '#text/genre_words.ts';
import { distinct, type Kind, type Summary, titleKey } from '../film_data/film_records.ts';
import type { Playlist } from '../playlists.ts';
import { describe as describeListed } from './list_feed.ts';
import type { ListHighlights, ShelfName } from './list_highlights.ts';
import { languagesFor, withoutTwins } from './own_title.ts';
import type { TitleView } from './title_view.ts';

/** Series have combined genres in place of these, and none for horror, romance or thrillers. */
const SERIES_GENRES = new Map([
  [GENRES.action, 10759],
  [GENRES.adventure, 10759],
  [GENRES.fantasy, 10765],
  [GENRES.scienceFiction, 10765],
]);
/** The genres that a high level prefers and a low one avoids. */
const LEVEL_GENRES = {
  intensity: [GENRES.action, 10759, GENRES.horror, GENRES.thriller],
  humor: [GENRES.comedy, GENRES.animation],
  complexity: [GENRES.mystery, GENRES.drama, GENRES.scienceFiction, 10765],
};
const LEVELS = ['intensity', 'humor', 'complexity'] as const;
const CLASSIC_AFTER_YEARS = 20;
const RECENT_FOR_YEARS = 2;
/** Where a list is searched when a wish names no genre, or none that it has. */
const ALL_SHELVES: ShelfName[] = [
  'best',
  'newest',
  ...[1950, 1960, 1970, 1980, 1990, 2000, 2010, 2020].map((decade) => `decade ${decade}` as const),
];

/**
 * What comes closest to a genre that a list has few titles of, because providers
 * rarely have a category for it.
 */
const NEAR_GENRES = new Map<number, readonly number[]>([
  [GENRES.action, [GENRES.adventure, GENRES.thriller]],
  [GENRES.adventure, [GENRES.action, GENRES.fantasy]],
  [GENRES.animation, [GENRES.family]],
  [GENRES.comedy, [GENRES.family, GENRES.romance]],
  [GENRES.crime, [GENRES.thriller, GENRES.mystery, GENRES.drama]],
  [GENRES.drama, [GENRES.romance, GENRES.crime]],
  [GENRES.family, [GENRES.animation, GENRES.comedy]],
  [GENRES.fantasy, [GENRES.adventure, GENRES.scienceFiction]],
  [GENRES.horror, [GENRES.thriller, GENRES.mystery]],
  [GENRES.mystery, [GENRES.crime, GENRES.thriller, GENRES.drama]],
  [GENRES.romance, [GENRES.drama, GENRES.comedy]],
  [GENRES.scienceFiction, [GENRES.fantasy, GENRES.adventure]],
  [GENRES.thriller, [GENRES.crime, GENRES.mystery, GENRES.horror, GENRES.drama]],
]);
const FEWEST_OF_GENRE = 5;

/** A title that fits a wish. `key` tells it apart from others. */
export interface Wished {
  key: string;
  item: Api.MoodPick;
  score: number;
}
type Wish = ReturnType<typeof readWish>;
type Title = Pick<Summary, 'title' | 'overview' | 'rating'> & { genreIds: readonly number[] };

/**
 * Reads a wish in the viewer's own words, which also hold the answers of the mood quiz, and
 * the levels that go with it.
 */
export function readWish(
  query: { readonly prompt?: string } & { readonly [Level in (typeof LEVELS)[number]]?: string },
  moodGenres: readonly number[] = [],
) {
  const text = fold(query.prompt ?? '');
  const kinds: Kind[] = /\bseries?\b|مسلسل/.test(text)
    ? ['tv']
    : /\b(film|movie|pelicul)|فيلم/.test(text)
      ? ['movie']
      : ['movie', 'tv'];
  const year = new Date().getFullYear();
  return {
    text,
    words: text.match(/\p{L}{5,}/gu) ?? [],
    kinds,
    genres: [...moodGenres, ...genresNamedIn(text)],
    latestYear: /\bclass?i[cq]/.test(text) ? year - CLASSIC_AFTER_YEARS : undefined,
    earliestYear: /\breci?ent/.test(text) ? year - RECENT_FOR_YEARS : undefined,
    levels: LEVELS.map((level) => ({
      genres: LEVEL_GENRES[level],
      weight: 4 * (Number(query[level] ?? 0.5) - 0.5) || 0,
    })),
  };
}

/** The titles that film data knows for a wish, the most fitting first. */
export async function wishedFromFilmData(view: TitleView, wish: Wish) {
  const genresOf = (kind: Kind) =>
    wish.genres.map((genre) => (kind === 'tv' && SERIES_GENRES.get(genre)) || genre);
  const lists = wish.kinds.map((kind) =>
    view.films.discover(
      kind,
      {
        'vote_count.gte': '100',
        ...(/\bshort film/.test(wish.text) && { 'with_runtime.lte': '100' }),
        ...(/\blong film/.test(wish.text) && { 'with_runtime.gte': '130' }),
        ...releasedWithin(wish),
        ...(wish.genres.length > 0 && { with_genres: genresOf(kind).join('|') }),
      },
      3,
    ),
  );
  return bestFirst(
    distinct((await Promise.all(lists)).flat().filter((title) => isWanted(title, wish))).map((title) => ({
      key: titleKey(title),
      item: { ...view.card(title), genres: title.genreIds.map(String) },
      score: scoreOf(title, genresOf(title.kind), wish) + Number(view.isAvailable(title)),
    })),
  );
}

/**
 * The same for a playlist without film data, whose own titles are the choice. Those in the
 * viewer's language come first.
 */
export function wishedFromList(
  playlist: Playlist,
  highlights: ListHighlights | undefined,
  wish: Wish,
  language: string,
) {
  const { genres, kinds, earliestYear = 0, latestYear = Number.POSITIVE_INFINITY } = wish;
  const onShelves = (shelves: readonly ShelfName[]) =>
    withoutTwins(shelves.flatMap((shelf) => highlights?.titles(shelf, kinds, language) ?? []));
  const ofGenres = (wanted: readonly number[]) => onShelves(wanted.map((genre) => `genre ${genre}` as const));
  let listed = ofGenres(genres);
  if (listed.length < FEWEST_OF_GENRE) {
    const near = genres.flatMap((genre) => NEAR_GENRES.get(genre) ?? []);
    listed = [...listed, ...withoutTwins(ofGenres(near), listed)];
  }
  // Many lists sort their titles by year or platform and name no genre at all.
  if (listed.length === 0) listed = onShelves(ALL_SHELVES);
  const languages = languagesFor(language);
  return bestFirst(
    listed.flatMap((own) => {
      const { year, filing, plot: overview, name, rating } = own;
      const isOfPeriod = year
        ? year >= earliestYear && year <= latestYear
        : !wish.earliestYear && !wish.latestYear;
      const about = { title: name, overview, rating, genreIds: filing.genres };
      if (!isOfPeriod || !isWanted(about, wish)) return [];
      const item = { ...describeListed(playlist, own), year, isAvailableInPlaylist: true };
      const isUnderstood = languages.includes(own.language);
      return { key: item.id, item, score: scoreOf(about, genres, wish) + (isUnderstood ? 100 : 0) };
    }),
  );
}

const bestFirst = <Wished extends { score: number }>(titles: readonly Wished[]) =>
  titles.toSorted((a, b) => b.score - a.score);

function scoreOf(
  { title, overview = '', rating = 0, genreIds }: Title,
  wanted: readonly number[],
  wish: Wish,
) {
  const text = fold(`${title} ${overview}`);
  const has = (ids: readonly number[]) => ids.filter((id) => genreIds.includes(id)).length;
  const levels = wish.levels.map(({ genres, weight }) => (has(genres) > 0 ? weight : 0));
  return (
    rating +
    2 * has(wanted) +
    3 * wish.words.filter((word) => text.includes(word)).length +
    levels.reduce((sum, level) => sum + level, 0)
  );
}

const isWanted = ({ genreIds }: Pick<Title, 'genreIds'>, { text }: Wish) =>
  !(/\breal actors/.test(text) && genreIds.includes(GENRES.animation)) &&
  !(/\banimated/.test(text) && !genreIds.includes(GENRES.animation));

/** TMDB names the date of films and of series differently, and ignores the other name. */
function releasedWithin({ earliestYear, latestYear }: Wish) {
  const limit = (side: 'lte' | 'gte', day: string) => ({
    [`primary_release_date.${side}`]: day,
    [`first_air_date.${side}`]: day,
  });
  return {
    ...(latestYear && limit('lte', `${latestYear}-12-31`)),
    ...(earliestYear && limit('gte', `${earliestYear}-01-01`)),
  };
}

const fold = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize();
