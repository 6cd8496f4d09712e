import { expect, it } from 'vitest';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { categoryRows } from './category_rows.ts';

const CATEGORIES = ['FR| Info', 'FR| Cinéma', 'UK| News', 'XXX Adults', 'DE| Kino', 'UK| Sports', 'IT| Film'];

/** Five channels in each category, called "0 0", "0 1"… Every fifth one is for adults. */
const channels = CATEGORIES.flatMap((_, category) =>
  [0, 1, 2, 3, 4].map((at) => ({
    name: `${category} ${at}`,
    categoryId: `${category}`,
    isAdult: at === 4,
    categoryIds: [],
  })),
) as unknown as readonly LiveChannel[];
const liveTv = {
  visibleLiveCategories: () => CATEGORIES.map((name, id) => ({ id: `${id}`, name })),
  channelsForCategory: (id: string | null) => channels.filter(({ categoryId }) => categoryId === id),
  isForAdults: ({ isAdult }: LiveChannel) => isAdult,
};
const named = (names: readonly string[]) => channels.filter(({ name }) => names.includes(name));

it.each([
  // the viewer's channels, those shown above, and the rows
  [
    'the language, then the order of the list',
    [],
    [],
    'UK| News, UK| Sports, FR| Info, FR| Cinéma, DE| Kino, IT| Film',
  ],
  [
    'first where the viewer has channels',
    ['4 0'],
    [],
    'DE| Kino, UK| News, UK| Sports, FR| Info, FR| Cinéma, IT| Film',
  ],
  [
    'no row of which too little is left',
    [],
    ['2 0', '2 1'],
    'UK| Sports, FR| Info, FR| Cinéma, DE| Kino, IT| Film',
  ],
])('has %s', (_, own, above, expected) => {
  const rows = categoryRows(liveTv, { own: named(own), above: named(above), language: 'en' });
  expect(rows.map(({ category }) => category.name).join(', ')).toBe(expected);
  const shown = [...named(above), ...rows.flatMap((row) => row.channels)];
  expect(new Set(shown).size).toBe(shown.length);
  expect(shown.some(({ isAdult }) => isAdult)).toBe(false);
});
