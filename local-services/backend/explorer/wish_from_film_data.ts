import { GENRES } from '#text/genre_words.ts';
import { comparableWords } from '#text/plain_letters.ts';
import type { FilmData } from '../film_data/film_database.ts';
import { distinct, type Kind, type Summary, titleKey } from '../film_data/film_records.ts';
import type { WishedName } from './read_wish.ts';
import type { TitleView } from './title_view.ts';
import { isWanted, isWithin, narrow, scoreOf, type Wish, type Wished } from './wish.ts';

/** Series have combined genres in place of these, and none for horror, romance or thrillers. */
const SERIES_GENRES = new Map([
  [GENRES.action, 10759],
  [GENRES.adventure, 10759],
  [GENRES.fantasy, 10765],
  [GENRES.scienceFiction, 10765],
  [10752, 10768],
]);
const genresOf = (kind: Kind, genres: readonly number[]) =>
  genres.map((genre) => (kind === 'tv' && SERIES_GENRES.get(genre)) || genre);
/** A title of the other kind has to be so much better known to be the one that is meant. */
const KIND_WORTH = 10;

/**
 * The titles that film data know for a wish. Those of the playlist come first, and among them the most fitting.
 */
export async function wishedFromFilmData(view: TitleView, wish: Wish): Promise<Wished[]> {
  const { films } = view;
  const found = await Promise.all(wish.names.map((name) => findNamed(films, name, wish.kinds)));
  const named = found.filter(({ titles }) => titles.length > 0);
  const facts = wish.withoutNames(named.map(({ text }) => text));
  const choice =
    named.length > 0
      ? narrow(commonTo(named), [
          ({ kind }) => wish.kinds.includes(kind),
          ({ kind, genreIds }) => genresOf(kind, facts.genres).some((genre) => genreIds.includes(genre)),
          ({ year }) => isWithin(year, wish),
          ({ language }) => language === facts.language,
        ])
      : await discover(films, wish, facts);
  return view
    .shown(choice)
    .filter((title) => isWanted(title, wish))
    .map((title, place) => {
      const wanted = { ...facts, genres: genresOf(title.kind, facts.genres) };
      // Those of a person and those like a title are in a good order already.
      const worth = named.length > 0 ? -place / 2 : (title.rating ?? 0);
      return {
        key: titleKey(title),
        item: { ...view.card(title), genres: title.genreIds.map(String) },
        score: worth + scoreOf(title, wanted, wish),
        isAvailable: view.isAvailable(title),
      };
    })
    .sort((a, b) => Number(b.isAvailable) - Number(a.isAvailable) || b.score - a.score);
}

async function discover(films: FilmData, wish: Wish, facts: ReturnType<Wish['withoutNames']>) {
  const { genres, language } = facts;
  const lists = wish.kinds.map((kind) =>
    films.discover(
      kind,
      {
        // Few vote for films that are not in English.
        'vote_count.gte': language ? '20' : '100',
        ...(/\bshort film/.test(wish.text) && { 'with_runtime.lte': '100' }),
        ...(/\blong film/.test(wish.text) && { 'with_runtime.gte': '130' }),
        ...releasedWithin(wish),
        ...(genres.length > 0 && { with_genres: genresOf(kind, genres).join('|') }),
        ...(language && { with_original_language: language }),
      },
      3,
    ),
  );
  return distinct((await Promise.all(lists)).flat());
}

/** TMDB names the date of films and of series differently, and ignores the other name. */
function releasedWithin({ years: { earliest, latest } }: Wish) {
  const limit = (side: 'lte' | 'gte', day: string) => ({
    [`primary_release_date.${side}`]: day,
    [`first_air_date.${side}`]: day,
  });
  return {
    ...(latest && limit('lte', `${latest}-12-31`)),
    ...(earliest && limit('gte', `${earliest}-01-01`)),
  };
}

/** What several names have in common, or else the titles of all. */
function commonTo(found: readonly { titles: readonly Summary[] }[]) {
  const all = distinct(found.flatMap(({ titles }) => titles));
  const keys = found.map(({ titles }) => new Set(titles.map(titleKey)));
  const common = all.filter((title) => keys.every((each) => each.has(titleKey(title))));
  return common.length > 0 ? common : all;
}

/** Returns no titles if nobody and nothing is called so. */
async function findNamed(films: FilmData, { role, texts }: WishedName, kinds: readonly Kind[]) {
  const today = new Date().toISOString();
  for (const text of texts) {
    const titles = await (role === 'like' ? similarTo(films, text, kinds) : titlesOf(films, text, role));
    const released = titles.filter(({ date = '9' }) => date <= today);
    if (released.length > 0) return { text, titles: released };
  }
  return { text: '', titles: [] };
}

async function similarTo(films: FilmData, text: string, kinds: readonly Kind[]): Promise<Summary[]> {
  const found = (await Promise.all([films.search('movie', text), films.search('tv', text)])).flat();
  const wanted = comparableWords(text);
  const isCalledSo = ({ title, originalTitle = '' }: Summary) =>
    [title, originalTitle].map(comparableWords).includes(wanted);
  const worth = ({ kind, votes }: Summary) => (votes + 1) * (kinds.includes(kind) ? KIND_WORTH : 1);
  const [meant] = narrow(found, [isCalledSo]).toSorted((a, b) => worth(b) - worth(a));
  if (!meant) return [];
  if (kinds.includes(meant.kind)) return films.similar(meant);
  const filters = { 'vote_count.gte': '100', with_genres: meant.genreIds.join('|') };
  return (await Promise.all(kinds.map((kind) => films.discover(kind, filters)))).flat();
}

async function titlesOf(films: FilmData, text: string, role: 'with' | 'by' | undefined): Promise<Summary[]> {
  const people = await films.searchPeople(text);
  const wanted = comparableWords(text);
  const isSurname = !wanted.includes(' ');
  // Names in other letters are found, but film data answer with those in Latin ones.
  const isForeign = !/[a-z]/.test(wanted);
  const named = people.find(({ name }) => comparableWords(name) === wanted);
  const ending = role && people.find(({ name }) => comparableWords(name).endsWith(` ${wanted}`));
  const { id } = named ?? ending ?? ((role && !isSurname) || isForeign ? people[0] : undefined) ?? {};
  const person = id && (await films.person(id));
  if (!person) return [];
  const [made, played] = [
    person.credits.filter(({ job }) => job),
    person.credits.filter(({ job, character }) => character || !job),
  ];
  const isMaker = role ? role === 'by' : person.department !== 'Acting';
  const [first, second] = isMaker ? [made, played] : [played, made];
  // "Película de guerra" means no actor of that name.
  return first.length > 0 || isSurname ? first : second;
}
