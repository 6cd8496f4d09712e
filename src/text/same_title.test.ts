/*
 * Checks whether two entries count as the same film or series. Pairs written out here pass through
 * `titleOf`, which fills in what a row leaves out, before `areOneTitle` and `groupTitles` judge
 * them. Pairs from `SAME_TITLES` pass through `tileOf`, which reads their raw names, and then go
 * to `isStillTitle` as a saved and a listed entry. The last table gives that function cases where
 * it matters which of the two was saved.
 */
import { expect, it } from 'vitest';
import { areOneTitle, type ComparableTitle, groupTitles, isStillTitle } from './same_title.ts';
import { SAME_TITLES } from './testing/same_titles.ts';
import { readTitleName, shownName } from './title_names.ts';

type Row = string | (Partial<ComparableTitle> & { tmdbId?: number });
/**
 * A plain string becomes a film with the id 5, so two strings share an id and only what their
 * names say can divide them. An object has no id unless it gives one, and without it the names
 * have to match too.
 */
const titleOf = (row: Row) =>
  ({ kind: 'movie', name: '', ...(typeof row === 'string' ? { name: row, tmdbId: 5 } : row) }) as const;

// "Rocky" and "Rocky II" share an id, but beside part 2 the name without a number counts as part
// 1. "Le Parrain" and "The Godfather" stay apart in the row where one lacks an id, because they
// have no name in common.
it.each<[Row, Row, isOne: boolean]>([
  ['Rocky', 'Rocky II', false],
  ['Aladdin\u00a0(1992)', 'Aladdin\u00a0(2019)', false],
  ['Le Parrain 2', 'The Godfather Part II', true],
  ['Fast & Furious (2009)', 'Fast & Furious 4 (2009)', true],
  ['FR - The Office (US)', 'The Office UK', false],
  ['Dark', { name: 'Dark', kind: 'series', tmdbId: 5 }, false],
  ['Dune', { name: 'Dune', tmdbId: 6 }, false],
  ['Le Parrain', { name: 'The Godfather' }, false],
  ['FR - Amélie (2001)', { name: 'Amelie' }, true],
  [{ name: 'Rocky II (1979)' }, { name: 'Rocky 2 (1979)' }, true],
  [{ name: 'John Wick: Chapter 4', year: 2023 }, { name: 'FR - John Wick : Chapitre 4 (2023)' }, true],
  [{ name: 'John Wick: Chapter 3', year: 2019 }, { name: 'FR - John Wick : Chapitre 4 (2023)' }, false],
  // Of one film, lists in two languages name two years.
  ['EN - Kingsman: The Secret Service (2014)', 'FR - Kingsman : Services secrets (2015)', true],
  // Yearly shows have an edition for each year, but providers correct the dates of their series.
  [
    { kind: 'series', name: 'Koh-Lanta 2022', tmdbId: 5 },
    { kind: 'series', name: 'Koh-Lanta 2023', tmdbId: 5 },
    false,
  ],
  [
    { kind: 'series', name: 'Koh-Lanta', releaseDate: '2022-02-22' },
    { kind: 'series', name: 'Koh-Lanta 2023' },
    true,
  ],
  // Saved while the list had no other edition.
  [
    { kind: 'series', name: 'Koh-Lanta', year: 2023 },
    { kind: 'series', name: 'Koh-Lanta\u00a0(2024)', rawName: 'Koh-Lanta 2024' },
    false,
  ],
  [
    { kind: 'series', name: 'Koh-Lanta', year: 2023 },
    { kind: 'series', name: 'Koh-Lanta\u00a0(2023)', rawName: 'Koh-Lanta 2023' },
    true,
  ],
  [
    { kind: 'series', name: 'Galactica', year: 2004 },
    {
      kind: 'series',
      name: 'Galactica\u00a0(2003)',
      rawName: 'Galactica (2003)',
      releaseDate: '2004-10-18',
    },
    true,
  ],
  // Told apart by the provider's dates, which it corrects.
  [
    { kind: 'series', name: 'Dark Matter', year: 2014 },
    { kind: 'series', name: 'Dark Matter\u00a0(2015)', rawName: 'Dark Matter', releaseDate: '2015-06-12' },
    true,
  ],
  // Series whose names tell their latest episode.
  [
    { kind: 'series', name: 'FR - Dark (S03E07)', tmdbId: 5, releaseDate: '2017-12-01' },
    { kind: 'series', name: 'EN - Dark (S03E08)', tmdbId: 5, releaseDate: '2018-01-01' },
    true,
  ],
  // The name of a tile has been read already.
  [{ name: 'Space 1999' }, { name: 'Space 1999', rawName: 'FR - Space 1999 (2020)' }, true],
])('tells whether %o and %o are one title: %s', (a, b, isOne) => {
  const [one, other] = [titleOf(a), titleOf(b)];
  // Neither the order of the two nor the way of asking may change the answer. One array holds all
  // three, so a failure shows which differs.
  const answers = [
    areOneTitle(one, other),
    areOneTitle(other, one),
    groupTitles<ComparableTitle>([one, other]).length === 1,
  ];
  expect(answers).toEqual([isOne, isOne, isOne]);
});

const tileOf = ({ name: rawName, tmdb }: { name: string; tmdb?: number }) => {
  const name = readTitleName(rawName);
  return { name: shownName(name), rawName, tmdbId: tmdb, year: name.year };
};

it.each(SAME_TITLES.filter(([, rows]) => rows.length === 2))(
  'knows whether a number still stands for what was saved: %s',
  (_, rows, titles, kinds) => {
    for (const kind of kinds)
      for (const [one, other] of [rows, rows.toReversed()]) {
        // Without its raw name, the saved side has just the shown name and the year beside it. As
        // both orders run, each row is the saved one once.
        const saved = { ...tileOf(one!), kind, rawName: null };
        expect(isStillTitle(saved, { ...tileOf(other!), kind })).toBe(titles === '12');
      }
  },
);

// In the last row, the ids 6 and 5 settle the answer before any name is compared. The same names
// pass in the first row, where the saved entry has no id.
it.each<[saved: Row, listed: Row, isStill: boolean]>([
  // Names that earlier versions saved.
  [{ name: 'The Dispatch' }, { name: 'The French Dispatch', tmdbId: 5 }, true],
  [{ name: '' }, { name: 'Arena' }, true],
  [{ name: 'Blade Runner' }, { name: 'Blade Runner 2049' }, false],
  [{ name: 'Naruto', kind: 'series' }, { name: 'Naruto S02', kind: 'series' }, true],
  [
    { name: 'Heavy Metal 2000', year: 2001 },
    { name: 'Heavy Metal 2000', rawName: 'Heavy Metal 2000 (2001)' },
    true,
  ],
  [{ name: 'Dune', year: 1984 }, { name: 'Dune', rawName: 'FR - Dune (2021)' }, false],
  [{ name: 'The Dispatch', tmdbId: 6 }, { name: 'The French Dispatch', tmdbId: 5 }, false],
])('takes %o for what is listed as %o: %s', (saved, listed, isStill) =>
  expect(isStillTitle(titleOf(saved), titleOf(listed))).toBe(isStill),
);
