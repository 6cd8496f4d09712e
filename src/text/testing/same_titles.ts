type Row = { readonly name: string; readonly tmdb?: number };
type Kind = 'movie' | 'series';
type List<Listed> = readonly [what: string, rows: readonly Listed[], titles: string, kinds: readonly Kind[]];

const BOTH = ['movie', 'series'] as const;
const FILMS = ['movie'] as const;
const SERIES = ['series'] as const;

/** Names alone have one id together, and titles are written as the numbers of their rows. */
const TABLE: readonly (List<string | Row> | readonly [string, readonly (string | Row)[], string])[] = [
  ['a sequel', ['Rocky', 'Rocky II'], '1 2'],
  ['two sequels', ['Rocky II', 'FR - Rocky III'], '1 2'],
  ['a part in two spellings', ['Rocky II', 'ES - Rocky 2', 'Rocky'], '12 3'],
  ['a sequel a year later', ['Saw (2004)', 'Saw II (2005)'], '1 2'],
  ['a part a year later', ['Avengers: Infinity War (2018)', 'FR - Avengers : Endgame (2019)'], '1 2'],
  [
    'a part in two spellings and years',
    ['Dune: Part One (2021)', 'FR - Dune : Première partie (2020)'],
    '12',
    FILMS,
  ],
  ['a film in 3D', ['Toy Story', 'FR - Toy Story 3D', 'Toy Story 3'], '12 3'],
  ['parts in words', ['Dune : Première partie', 'Dune : Deuxième partie', 'EN - Dune Part Two'], '1 23'],
  ['numbers in words', ["Ocean's Eleven", "FR - Ocean's 11", "Ocean's Twelve"], '12 3'],
  ['part 1 with and without its number', ['Toy Story', 'FR - Toy Story 1', 'Toy Story 2'], '12 3'],
  ['a sequel with a subtitle', ['Terminator', 'FR - Terminator 2 : Le Jugement dernier'], '1 2'],
  ['a sequel that is called by a year', ['Wonder Woman', 'Wonder Woman 1984'], '1 2'],
  [
    'a fourth part with the name of the first',
    ['Fast & Furious (2009)', 'FR - Fast & Furious 4 (2009)'],
    '12',
  ],
  ['two languages', ['FR - Le Parrain', 'EN - The Godfather'], '12'],
  ['two languages, one with a year', ['FR - Le Parrain', 'EN - The Godfather (1972)'], '12'],
  ['the year of a festival', ['Le Parrain (1971)', 'The Godfather (1972)'], '12', FILMS],
  [
    'four editions of a show',
    ['Koh-Lanta 2020', 'FR - Koh-Lanta 2021', 'Koh-Lanta (2022)', 'Koh-Lanta 2023 HD'],
    '1 2 3 4',
    SERIES,
  ],
  ['a part whose number only one name has', ['Alien 4', 'Alien, la résurrection'], '12'],
  ['a remake', ['Dune (1984)', 'Dune : Première partie (2021)'], '1 2'],
  ['a remake and a film without a year', ['EN - Dune (1984)', 'Duna', 'FR - Dune (2021)'], '1 2 3'],
  ['a translated name beside two parts', ['Der Pate', 'The Godfather', 'The Godfather II'], '1 2 3'],
  ['two countries', ['The Office (US)', 'ES - The Office (UK)', 'ES - The Office (US)'], '13 2'],
  ['two seasons', ['Naruto S01', 'Naruto S02'], '1 2'],
  ['a season in two languages', ['Naruto S02', 'ナルト Saison 2', 'ES - Naruto'], '12 3'],
  [
    'episodes that are listed as films',
    ['Dark S01E01', 'Dark S01E02', 'FR - Dark S02E01', 'Dark (S02E02)', 'Dark S2 E1 HD'],
    '1 2 35 4',
    FILMS,
  ],
  [
    'an article in another year',
    [{ name: 'Guilty (2020)' }, { name: 'The Guilty (2021)' }, { name: 'FR - The Guilty (2021)' }],
    '1 23',
  ],
  [
    'other ids',
    [
      { name: 'FR - Le Parrain', tmdb: 7 },
      { name: 'EN - The Godfather', tmdb: 8 },
    ],
    '1 2',
  ],
  ['no ids', [{ name: 'FR - Le Parrain' }, { name: 'EN - The Godfather' }], '1 2'],
];

/** Which entries of a list are one title, whoever compares them. */
export const SAME_TITLES = TABLE.map(([what, rows, titles, kinds = BOTH]): List<Row> => {
  const listed = rows.map((row) => (typeof row === 'string' ? { name: row, tmdb: 5 } : row));
  return [what, listed, titles, kinds];
});
