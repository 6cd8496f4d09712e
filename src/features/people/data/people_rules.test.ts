/*
 * Checks the rules for grouping credits, shortening names, choosing the next film of a marathon
 * and removing duplicates, all on plain objects without rendering. Most cases build credits with
 * one helper and pass them through `groupsOf`, which reverses them first. Tests can therefore list
 * films in release order while the grouping receives them newest first.
 */
import { expect, it } from 'vitest';
import type { FilmographyCredit } from '#features/metadata';
import { buildCharacterGroups, cleanCollectionName, shortTitle } from './character_groups.ts';
import { distinctCharacters, uniquePosterCredits } from './credit_lists.ts';
import { pickMarathonEntry } from './marathons.ts';

/**
 * The defaults give every film the same character and no collection, so films group together
 * unless a case overrides this. Without an id, credits are told apart by title.
 */
const credit = (title: string, known: Partial<FilmographyCredit> = {}): FilmographyCredit => ({
  title,
  kind: 'movie',
  tmdbId: null,
  year: null,
  posterUrl: 'poster',
  backdropUrl: null,
  rating: null,
  character: 'Ida Marsh',
  isAvailableInPlaylist: false,
  isChecking: false,
  collectionId: null,
  collectionName: null,
  runtime: null,
  ...known,
});
/** Films arrive newest first. */
const groupsOf = (...earliestFirst: FilmographyCredit[]) =>
  buildCharacterGroups(earliestFirst.toReversed(), 'Ada Stone');

// The third value tells whether the group also counts as a marathon. Titles with a common
// beginning name the group, and the last row falls back to the character.
it.each([
  [['The Harbour: Dawn', 'The Harbour - Dusk', 'the harbour 3'], 'Harbour', true],
  [['Moth-Man: Homeward', 'Moth-Man: Away'], 'Moth-Man', false],
  [['Salt Road', 'Salt Road – Again'], 'Salt Road', true],
  [['Up North', 'Up South'], 'Ida Marsh', true],
])('names the group of %j "%s"', (titles, title, isMarathon) => {
  const { characterGroups, marathons } = groupsOf(...titles.map((name) => credit(name)));
  expect(characterGroups).toMatchObject([{ title }]);
  expect(marathons).toHaveLength(Number(isMarathon));
});

// Both films share the listed trait, so a group would form if that trait did not prevent it. "ADA
// STONE" is the actor's own name in other letter case.
it.each<Partial<FilmographyCredit>>([
  { character: 'Narrator (voice)' },
  { character: 'ADA STONE' },
  { character: 'Jo' },
  { kind: 'series' },
])('makes no group of %j', (known) => {
  expect(groupsOf(credit('One', known), credit('Two', known)).characterGroups).toEqual([]);
});

it('keeps a saga together whatever its character is called, in release order, and offers four marathons at most', () => {
  const tide = { collectionId: 1, collectionName: 'The Tide Trilogy' };
  // Five characters with three films each give five groups, and the saga makes the sixth. "Guest"
  // is alone in its collection and must not join the saga or form a group.
  const { characterGroups, marathons } = groupsOf(
    ...['Ann', 'Bea', 'Cyd', 'Dot', 'Eve'].flatMap((character) =>
      ['X', 'Y', 'Z'].map((name) => credit(name, { character })),
    ),
    credit('Flow', { ...tide, year: 2001, runtime: 30, character: 'Ida (young)' }),
    credit('Guest', { collectionId: 2 }),
    credit('Ebb', { ...tide, year: 2004, runtime: 90 }),
    credit('Spring', { ...tide, year: 2004, runtime: 95, character: 'Ida Marsh / The Tide' }),
  );
  // The runtime is 30 + 90 + 95 = 215. Ebb and Spring share the year 2004 and still have to keep
  // their release order.
  expect(characterGroups[0]).toMatchObject({
    title: 'Tide',
    totalRuntime: 215,
    credits: [{ title: 'Flow' }, { title: 'Ebb' }, { title: 'Spring' }],
  });
  expect(characterGroups).toHaveLength(6);
  // The limit of four leaves out Bea and Ann, whose films are the last to arrive after the
  // reversal.
  expect(marathons.map(({ title }) => title)).toEqual(['Tide', 'Eve', 'Dot', 'Cyd']);
});

it('shortens names', () => {
  // "Saga" alone stays, as removing the word would leave no name.
  expect(['Orbit - Saga (Box)', 'Saga', 'Orbit Series Collection'].map(cleanCollectionName)).toEqual([
    'Orbit',
    'Saga',
    'Orbit',
  ]);
  // The hyphen inside "Moth-Man" does not separate, unlike a colon or a hyphen with spaces.
  expect(['Moth-Man: Homeward', 'Moth-Man', 'Tide - Ebb', 'Tide: 2'].map(shortTitle)).toEqual([
    'Homeward',
    'Moth-Man',
    'Ebb',
    '2',
  ]);
});

// Each entry holds position, duration and time of the last update, and the string lists the titles
// at home. In the third row A is finished and B is not at home, so C is offered from the start.
it.each([
  [{ A: [29_000, 0], B: [30_000, 0] }, '', 'B', 30_000],
  [{ A: [96_000, 100_000] }, 'BC', 'B', null],
  [{ A: [96_000, 100_000] }, 'AC', 'C', null],
  [{ A: [96_000, 100_000, 1], B: [40_000, 100_000, 3], C: [50_000, 100_000, 2] }, '', 'B', 40_000],
  [{ A: [40_000, 100_000, 1], B: [96_000, 100_000, 2], C: [50_000, 100_000, 1] }, '', 'C', 50_000],
  [{ C: [96_000, 100_000] }, '', 'A', null],
  [{}, '', 'A', null],
])(
  'with the progress %j and "%s" in the playlist a marathon offers %s',
  (progress: Record<string, number[]>, held, title, positionMs) => {
    const [group] = groupsOf(credit('A'), credit('B'), credit('C')).marathons;
    const entry = pickMarathonEntry(
      group!,
      (film) => held.includes(film.title),
      (film) => {
        // A film without an entry gets zeros instead of null, which stays below the shortest
        // position for resuming.
        const [positionMs = 0, durationMs = 0, updatedAt = 0] = progress[film.title] ?? [];
        return { positionMs, durationMs, updatedAt };
      },
    );
    expect(entry).toMatchObject({ credit: { title }, positionMs });
  },
);

// "Film again" repeats both the id and, apart from case and a trailing space, the character of
// "Film". The series has the same id but another kind, so its poster stays.
it('tells titles apart by kind and id, and roles from appearances as oneself', () => {
  const credits = [
    credit('Film', { tmdbId: 7, character: 'Harry Selfridge' }),
    credit('Series', { tmdbId: 7, kind: 'series', character: 'Self - Host' }),
    credit('Film again', { tmdbId: 7, character: 'harry selfridge ' }),
    credit('No poster', { tmdbId: 8, posterUrl: null, character: 'Elle-même' }),
  ];
  expect(uniquePosterCredits(credits).map(({ title }) => title)).toEqual(['Film', 'Series']);
  expect(distinctCharacters(credits).map(({ title }) => title)).toEqual(['Film']);
});
