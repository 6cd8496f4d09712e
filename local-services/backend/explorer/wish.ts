import type * as Api from '#api/index.ts';
import { GENRES } from '#text/genre_words.ts';
import { comparableWords } from '#text/plain_letters.ts';
import type { Summary } from '../film_data/film_records.ts';
import { readWords } from './read_wish.ts';

/** The genres that a high level prefers and a low one avoids. */
const LEVEL_GENRES = {
  intensity: [GENRES.action, 10759, GENRES.horror, GENRES.thriller],
  humor: [GENRES.comedy, GENRES.animation],
  complexity: [GENRES.mystery, GENRES.drama, GENRES.scienceFiction, 10765],
};
const LEVELS = ['intensity', 'humor', 'complexity'] as const;

/** A title that fits a wish. `key` tells it apart from others. */
export interface Wished {
  key: string;
  item: Api.MoodPick;
  score: number;
}
export type Wish = ReturnType<typeof readWish>;
type Facts = ReturnType<Wish['withoutNames']>;
type Title = Pick<Summary, 'title' | 'overview'> & { genreIds: readonly number[] };

/**
 * Reads a wish in the viewer's own words, which also hold the answers of the mood quiz, and
 * the levels that go with it.
 */
export function readWish(
  query: { readonly prompt?: string } & { readonly [Level in (typeof LEVELS)[number]]?: string },
  moodGenres: readonly number[] = [],
) {
  const words = readWords(query.prompt ?? '');
  return {
    ...words,
    withoutNames(found: readonly string[]) {
      const facts = words.withoutNames(found);
      return { ...facts, genres: [...moodGenres, ...facts.genres] };
    },
    levels: LEVELS.map((level) => ({
      genres: LEVEL_GENRES[level],
      weight: 4 * (Number(query[level] ?? 0.5) - 0.5) || 0,
    })),
  };
}

/** How well a title suits, apart from its own worth. */
export function scoreOf(
  { title, overview = '', genreIds }: Title,
  { genres, words }: Pick<Facts, 'genres' | 'words'>,
  { levels }: Wish,
) {
  const text = words.length > 0 ? comparableWords(`${title} ${overview}`) : '';
  const has = (ids: readonly number[]) => ids.filter((id) => genreIds.includes(id)).length;
  return (
    2 * has(genres) +
    3 * words.filter((word) => text.includes(word)).length +
    levels.reduce((sum, level) => sum + (has(level.genres) > 0 ? level.weight : 0), 0)
  );
}

export const isWanted = ({ genreIds }: Pick<Title, 'genreIds'>, { text }: Wish) =>
  !(/\breal actors/.test(text) && genreIds.includes(GENRES.animation)) &&
  !(/\banimated/.test(text) && !genreIds.includes(GENRES.animation));

export const isWithin = (year: number | undefined, { years: { earliest = 0, latest = 9999 } }: Wish) =>
  year !== undefined && year >= earliest && year <= latest;

/** Applies each test while something remains. */
export const narrow = <Item>(items: readonly Item[], tests: readonly ((item: Item) => boolean)[]) =>
  tests.reduce((left, test) => {
    const fitting = left.filter(test);
    return fitting.length > 0 ? fitting : left;
  }, items);
