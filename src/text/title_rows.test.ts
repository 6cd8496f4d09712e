/*
 * Runs lists of names through the reader, groupingKey and TitleRows, and compares which row
 * indexes end up in one title. The first table has no TMDB ids, so years and qualifiers alone
 * split equal keys; the second test adds ids and shows how they interact with both. All rows are
 * treated as films.
 */
import { expect, it } from 'vitest';
import { groupingKey, qualifierOf, readTitleName } from './title_names.ts';
import { TitleRows } from './title_rows.ts';

/** The places of the rows that become one title. */
function titlesOf(...rows: (readonly [name: string, tmdbId: number | null])[]) {
  const names = rows.map(([name]) => readTitleName(name));
  // The callback must return the same key that add receives for that row, so both derive it from
  // the same entry of names.
  const titleRows = new TitleRows('movie', (row) => groupingKey(names[row]!));
  // add takes no index but counts its calls, so the names must go in by order for the facts below
  // to belong to the right rows.
  for (const name of names) titleRows.add(groupingKey(name));
  return titleRows.titles((row) => ({
    year: names[row]!.year,
    tmdbId: rows[row]![1],
    qualifier: qualifierOf(names[row]!),
  }));
}
const named = (...names: string[]) => titlesOf(...names.map((name) => [name, null] as const));

// "Dune 4K" in the last case has no year and could be either the 2021 or the 1984 film. With two
// fitting titles it joins neither and stays as row 2.
it.each([
  ['versions', ['|FR| Inception (2010) [4K]', 'FR - Inception 2010 HDR', 'Inception MULTI'], [[0, 1, 2]]],
  [
    'spellings',
    ['Spider-Man: No Way Home', 'Spider Man No Way Home 4K', 'Alien³', 'Alien 3'],
    [
      [0, 1],
      [2, 3],
    ],
  ],
  ['names of files', ['Dune.Part.Two.2024.1080p.x264', 'Dune Part Two (2024)'], [[0, 1]]],
  ['another language', ['|DE| Dune', 'DE - Dune 4K', 'Dune', 'Dune (GERMAN)'], [[0, 1, 3], 2]],
  ['another script', ['AR - كثيب', 'كثيب'], [[0, 1]]],
  ['countries', ['The Office (US)', 'The Office (UK)', 'The Office (US) HD'], [[0, 2], 1]],
  ['a country that only one names', ['Breaking Bad (2008) (US)', 'Breaking Bad'], [[0, 1]]],
  [
    'a name that fits one of two countries',
    ['Ghosts (US) (2021)', 'Ghosts (UK) (2019)', 'Ghosts (2021)', 'Ghosts'],
    [[0, 2], 1, 3],
  ],
  ['films of a series', ['Matrix (Reloaded)', 'Matrix (Revolutions)', 'Matrix (Reloaded) 4K'], [[0, 2], 1]],
  ['a film and its sequel', ['Matrix', 'Matrix (Reloaded)', 'Matrix 4K'], [[0, 2], 1]],
  [
    'the cuts of a film',
    ['Brazil', 'Brazil (Final Cut)', 'Brazil (Restored) 4K', 'Brazil (Noir & Blanc)'],
    [[0, 1, 2, 3]],
  ],
  ['a second name beside the same year', ['Amélie (2001)', 'Amélie (Le fabuleux destin) (2001)'], [[0, 1]]],
  ['seasons', ['Naruto S01', 'Naruto S02 HD', 'Naruto (Season 2)', 'Naruto'], [0, [1, 2], 3]],
  ['titles with words like marks', ['French Kiss', 'Kiss', 'Ultra Violet', 'Violet'], [0, 1, 2, 3]],
  ['years', ['Galactica (1978)', 'Galactica (2003) HD', 'Galactica (2003)'], [0, [1, 2]]],
  ['a year that only one names', ['Dune (2021)', 'Dune 4K'], [[0, 1]]],
  ['a name that fits two years', ['Dune (2021)', 'Dune (1984)', 'Dune 4K'], [0, 1, 2]],
])('groups %s', (_, names, titles) => expect(named(...names).map(plain)).toEqual(titles));

/**
 * A row split off from its namesakes comes back as an array of one, while a row with a unique key
 * is a bare number. Both become bare here, so the tables needn't tell them apart.
 */
const plain = (rows: number | readonly number[]) =>
  typeof rows !== 'number' && rows.length === 1 ? rows[0] : rows;

it('tells titles of one name apart by their TMDB ids', () => {
  const titles = (...rows: [string, number | null][]) => titlesOf(...rows).map(plain);
  expect(titles(['Galactica', 501], ['Galactica', 1972], ['Galactica HD', 501])).toEqual([[0, 2], 1]);
  // Without an id a row joins the only title that it fits, and none when there are two.
  expect(titles(['Dune (2021) HD', null], ['Dune (2021)', 1], ['Dune (1984)', 2])).toEqual([[0, 1], 2]);
  // The shared id 1 ties both qualifiers into one group, which also takes in row 2 by its
  // qualifier. The ids then split that group into rows 0 and 1 against row 2.
  expect(titles(['Dune (Uncensored)', 1], ['Dune (Reloaded)', 1], ['Dune (Reloaded)', 2])).toEqual([
    [0, 1],
    2,
  ]);
  // Row 0 has no id, yet rows 1 and 2 must be placed before it: they show that both qualifiers
  // mean id 1, so row 0 follows its qualifier there.
  expect(
    titles(
      ['Dune (Reloaded)', null],
      ['Dune (Uncensored)', 1],
      ['Dune (Reloaded)', 1],
      ['Dune (Revealed)', 2],
    ),
  ).toEqual([[0, 1, 2], 3]);
  // Row 0 has neither id nor year and fits both titles, so it stays alone.
  expect(titles(['Dune HD', null], ['Dune', 1], ['Dune', 2]).sort()).toEqual([0, 1, 2]);
  // Differing countries outweigh an equal id, and row 2 finds its group by country.
  expect(titles(['The Office (US)', 1], ['The Office (UK)', 1], ['The Office (US) HD', 1])).toEqual([
    [0, 2],
    1,
  ]);
  // A remake may have the id of the original.
  expect(titles(['Dune (1984)', 1], ['Dune HD', 1], ['Dune (2021)', 1], ['Dune (2020) HD', 1])).toEqual([
    0,
    1,
    [2, 3],
  ]);
});
