/*
 * Checks when two entries count as one title, both in the direct comparison and in the list that
 * keeps one item per title.
 */
import { expect, it } from 'vitest';
import type { CatalogueTitle } from '../stores/title_index.ts';
import { filmsOf, seriesOf } from '../testing/title_stores.ts';
import { isOneTitle, oneOfEachTitle } from './one_title.ts';

type Row = { name: string; tmdb?: number; year?: string };

// With a shared TMDB id, 1971 and 1972 are close enough, but 1984 and 2021 are not. A season in
// only one of the names separates them, too.
it.each<[same: boolean, a: Row, b: Row]>([
  [true, { name: 'FR - Le Parrain', tmdb: 238 }, { name: 'EN - The Godfather (1972)', tmdb: 238 }],
  // A festival's year, and that of the cinemas
  [true, { name: 'Le Parrain (1971)', tmdb: 238 }, { name: 'The Godfather (1972)', tmdb: 238 }],
  [false, { name: 'Dune (1984)', tmdb: 841 }, { name: 'Dune : Première partie (2021)', tmdb: 841 }],
  [false, { name: 'Naruto S01', tmdb: 46 }, { name: 'Naruto S02', tmdb: 46 }],
  [false, { name: 'Naruto', tmdb: 46 }, { name: 'ES - Naruto S02', tmdb: 46 }],
  [true, { name: 'Naruto S02', tmdb: 46 }, { name: 'ナルト Saison 2', tmdb: 46 }],
  [false, { name: 'FR - Le Parrain' }, { name: 'EN - The Godfather' }],
  [false, { name: 'FR - Le Parrain', tmdb: 238 }, { name: 'EN - The Godfather', tmdb: 239 }],
])('takes the entries for one title: %s, %o and %o', (isSame, a, b) => {
  const tmdbIdOf = ({ tmdbId }: CatalogueTitle) => tmdbId;
  // Films and series follow the same rules, and one tile must remain exactly when the pair is the
  // same title.
  for (const listOf of [filmsOf, seriesOf]) {
    const [one, other] = listOf(a, b);
    expect(isOneTitle(one!, other!, tmdbIdOf)).toBe(isSame);
    expect(oneOfEachTitle([one!, other!], { entryOf: (entry) => entry, tmdbIdOf })).toHaveLength(
      isSame ? 1 : 2,
    );
  }
});

// Both entries are first in their lists and share name and TMDB id, so only the kind tells them
// apart.
it('never takes a film for a series', () => {
  const row = { name: 'Arena', tmdb: 5 };
  const [film, show] = [...filmsOf(row), ...seriesOf(row)];
  expect(isOneTitle(film!, show!, () => 5)).toBe(false);
});
