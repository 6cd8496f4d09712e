import { GENRES } from '#text/genre_words.ts';
import { comparableWords } from '#text/plain_letters.ts';
import type { Playlist } from '../playlists.ts';
import { describe as describeListed } from './list_feed.ts';
import type { ListHighlights, ShelfName } from './list_highlights.ts';
import { languagesFor, type OwnTitle, withoutTwins } from './own_title.ts';
import { isWanted, isWithin, narrow, scoreOf, type Wish, type Wished } from './wish.ts';

const DECADES = [1950, 1960, 1970, 1980, 1990, 2000, 2010, 2020];
const decadeShelf = (decade: number) => `decade ${decade}` as const;
/** Where a list is searched when a wish names no genre, or none that it has. */
const ALL_SHELVES: ShelfName[] = ['best', 'newest', ...DECADES.map(decadeShelf)];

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
const FOR_FAMILIES = [GENRES.family, GENRES.animation];

/**
 * The titles of a list that fit a wish. Those in the viewer's language come first. A list knows no people, but
 * the genres of a title that the wish compares with.
 */
export function wishedFromList(
  playlist: Playlist,
  highlights: ListHighlights | undefined,
  wish: Wish,
  language: string,
): Wished[] {
  const onShelves = (shelves: readonly ShelfName[]) =>
    withoutTwins(shelves.flatMap((shelf) => highlights?.titles(shelf, wish.kinds, language) ?? []));
  const ofGenres = (wanted: readonly number[]) => onShelves(wanted.map((genre) => `genre ${genre}` as const));

  const like = wish.names.flatMap(({ role, texts }) => (role === 'like' ? texts : []));
  const facts = wish.withoutNames(like);
  const genres = [...new Set([...facts.genres, ...like.flatMap((name) => highlights?.genresOf(name) ?? [])])];
  // Most comedies are not "for the whole family".
  const isForFamily = facts.genres.includes(GENRES.family);
  let listed = ofGenres(isForFamily ? [...genres, GENRES.animation] : genres);
  if (listed.length < FEWEST_OF_GENRE) {
    const near = genres.flatMap((genre) => NEAR_GENRES.get(genre) ?? []);
    listed = [...listed, ...withoutTwins(ofGenres(near), listed)];
  }
  const { earliest = 0, latest = 9999 } = wish.years;
  const hasPeriod = earliest > 0 || latest < 9999;
  if (!hasPeriod && like.length === 0 && namesOnlyPeople(wish)) return [];
  const isOfPeriod = ({ year }: OwnTitle) => isWithin(year, wish);
  const decades = DECADES.filter((decade) => decade <= latest && decade + 9 >= earliest).map(decadeShelf);
  const ofPeriod = hasPeriod ? onShelves(decades).filter(isOfPeriod) : [];
  const hasGenre = ({ filing }: OwnTitle) => filing.genres.some((genre) => genres.includes(genre));
  const ofBoth = withoutTwins([...listed.filter(isOfPeriod), ...ofPeriod.filter(hasGenre)]);
  if (hasPeriod && ofBoth.length > 0) listed = ofBoth;
  // Many lists sort their titles by year or platform and name no genre at all.
  if (listed.length === 0) listed = hasPeriod ? ofPeriod : onShelves(ALL_SHELVES);

  const own = languagesFor(language);
  const wished = facts.language ? languagesFor(facts.language).filter(Boolean) : [];
  const suitsFamily = ({ filing }: OwnTitle) => FOR_FAMILIES.some((genre) => filing.genres.includes(genre));
  return narrow(listed, [
    (title) => !isForFamily || suitsFamily(title),
    (title) => wished.includes(title.language),
  ])
    .map((title) => {
      const { filing, plot: overview, name, rating = 0, year } = title;
      const about = { title: name, overview, genreIds: filing.genres };
      const item = { ...describeListed(playlist, title), year, isAvailableInPlaylist: true };
      const score =
        rating + scoreOf(about, { ...facts, genres }, wish) + (own.includes(title.language) ? 100 : 0);
      return { key: item.id, item, score, about };
    })
    .filter(({ about, item }) => isWanted(about, wish) && !like.some((name) => isSame(name, item.title)))
    .sort((a, b) => b.score - a.score);
}

/** "A film by Christopher Nolan": a list knows no people, and its best films would look as if they fitted. */
function namesOnlyPeople({ names, withoutNames }: Wish) {
  const people = names.flatMap(({ role, texts }) => (role === 'by' || role === 'with' ? texts : []));
  const { genres, language, words } = withoutNames(people);
  return people.length > 0 && genres.length + words.length === 0 && !language;
}

const isSame = (one: string, other: string) => comparableWords(one) === comparableWords(other);
