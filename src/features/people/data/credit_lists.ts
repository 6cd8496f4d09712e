/*
 * Turns a person's credits into the lists that the pages show: without duplicates, filtered, or
 * sorted by time. Duplicates are found by a string key, and the first credit with a key wins, so
 * the order of the input decides which one stays. The input arrays are left unchanged.
 */
import { contentKey, type FilmographyCredit } from '#features/metadata';
import { earliestFirst } from './character_groups.ts';
import type { CreditTest } from './marathons.ts';

type Credits = readonly FilmographyCredit[];

export const FILMOGRAPHY_FILTERS = ['inPlaylist', 'all', 'movies', 'series'] as const;
export type FilmographyFilter = (typeof FILMOGRAPHY_FILTERS)[number];

const MOST_CHARACTERS = 12;
/**
 * The word boundaries let "Self - Host" match, while "Harry Selfridge" stays a character.
 */
const PLAYS_THEMSELVES = /\b((him|her)?self|lui-même|elle-même)\b/i;

/** Credits without an id are told apart by their title. */
export const creditKey = ({ kind, tmdbId, title }: FilmographyCredit) =>
  tmdbId === null ? `${kind} ${title}` : contentKey(kind, tmdbId);

/** In one film, somebody can have several roles. */
export const keyOfRole = (credit: FilmographyCredit) => `${creditKey(credit)} ${credit.character ?? ''}`;

function firstOfEach(credits: Credits, keyOf: (credit: FilmographyCredit) => string) {
  const seen = new Set<string>();
  // `Set.add` returns the set, which is truthy, so a new key passes and marks itself as seen.
  return credits.filter((credit) => !seen.has(keyOf(credit)) && seen.add(keyOf(credit)));
}

export const uniquePosterCredits = (credits: Credits) =>
  firstOfEach(
    credits.filter(({ posterUrl }) => posterUrl),
    creditKey,
  );

/**
 * `sort` works in place, which is harmless here because `filter` has already made a copy.
 */
export const careerTimeline = (credits: Credits) =>
  credits.filter(({ year, posterUrl }) => year && posterUrl).sort(earliestFirst);

/** One credit for each character, without the appearances as oneself. */
export const distinctCharacters = (credits: Credits) =>
  firstOfEach(
    credits.filter(({ character }) => character?.trim() && !PLAYS_THEMSELVES.test(character)),
    ({ character }) => character!.trim().toLowerCase(),
  ).slice(0, MOST_CHARACTERS);

/**
 * With "all" the caller gets its own array back, not a copy, so the result must not be sorted in
 * place.
 */
export function filterCredits(credits: Credits, filter: FilmographyFilter, isAtHome: CreditTest) {
  if (filter === 'all') return credits;
  if (filter === 'inPlaylist') return credits.filter(isAtHome);
  return credits.filter(({ kind }) => kind === (filter === 'movies' ? 'movie' : 'series'));
}

/**
 * Swapping the arguments turns the order by time round. Ties put titles at home first, then go by
 * title.
 */
export const newestFirst = (credits: Credits, isAtHome: CreditTest) =>
  credits.toSorted(
    (a, b) =>
      earliestFirst(b, a) || Number(isAtHome(b)) - Number(isAtHome(a)) || a.title.localeCompare(b.title),
  );
