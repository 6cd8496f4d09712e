import { expect, it, vi } from 'vitest';
import { doAtOnce } from '#core/time_slices.ts';
import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, isInCategories } from '#features/catalogue';
import { backendTitle, type CuratedList, type HomeFeed } from '#features/metadata';
import { Failure } from '#platform/contract.ts';
import type { Film } from '#provider/catalogue/records.ts';
import type { PortalOrder } from '#provider/portal/portal_catalogue.ts';
import { buildCategoryIndex, categorySections } from './category_index.ts';
import { loadCuratedLists } from './curated_lists.ts';
import { beforePagesEnd } from './portal_orders.ts';
import { sortInSteps } from './sliced_work.ts';
import {
  filterAndSortEntries,
  gridEntriesOf,
  offeredModes,
  offeredSorts,
  sortFavourites,
  sortTitles,
} from './title_orders.ts';

type Given = Partial<Film> & { quality?: string };
const filmsOf = (...rows: Given[]) =>
  rows.map(
    ({ quality, ...row }, index) =>
      ({
        kind: 'movie',
        id: index + 1,
        name: `Film ${index}`,
        rawName: row.name ?? null,
        displayName: null,
        posterUrl: `poster ${index + 1}`,
        categoryId: null,
        categoryIds: [],
        rating: null,
        addedAt: null,
        versions: quality ? [{ quality }] : [],
        ...row,
      }) as Film,
  );

const categories = [
  { id: '1,2', name: 'FR | Comédie' },
  { id: '3', name: 'FR | NETFLIX' },
  { id: '4', name: 'FR | Drame' },
];
const listed = filmsOf(
  { categoryIds: ['1', '2', '3'], addedAt: '10' },
  { categoryIds: ['1'], addedAt: '30' },
  { categoryIds: ['2'], addedAt: '20' },
  { categoryIds: ['2'], addedAt: '10' },
  { categoryIds: ['2'], addedAt: '40', posterUrl: null },
);
const tilesOf = (ids: string | null = null) =>
  listed.filter((film) => ids === null || isInCategories(ids)(film));
const indexOf = (hasMore: boolean) =>
  buildCategoryIndex(
    {
      tiles: tilesOf,
      titleCount: (id) => tilesOf(id).length,
      isComplete: !hasMore,
      categories,
      visibleCategories: () => categories,
      hasMorePages: (ids) => hasMore && ids === '4',
    },
    ({ name, posterUrl }) => ({ name, posterUrl, backdropUrl: null }),
  );

it('counts a title once in a merged category, previews the newest, and keeps an empty one that may be filled later', async () => {
  expect((await indexOf(false)).rows).toMatchObject([
    {
      label: 'Comédie',
      family: 'genre',
      count: 5,
      newest: [2, 3, 1, 4].map((n) => ({ posterUrl: `poster ${n}` })),
    },
    { label: 'Netflix', family: 'platform', platform: 'netflix', count: 1 },
  ]);
  expect((await indexOf(true)).rows[2]).toMatchObject({ label: 'Drame', count: 0 });
});

it.each([
  [null, '  ', ['platform: Netflix', 'genre: Comédie']],
  ['platform', '', ['null: Netflix']],
  ['platform', 'COMEDIE', ['null: Comédie']],
  [null, 'western', []],
] as const)('lists the categories of the family %s for the search "%s"', async (family, query, expected) => {
  const sections = categorySections(await indexOf(false), family, query);
  expect(sections.map((one) => `${one.family}: ${one.rows.map(({ label }) => label)}`)).toEqual(expected);
});

const films = filmsOf(
  { name: 'Zoo (2019)', addedAt: '999999999', rating: 0, quality: 'HD' },
  { name: 'Élan', addedAt: '1700000000', rating: 6, quality: 'UHD' },
  { name: 'abc (2021)', addedAt: '1700000000' },
  { name: 'Melancholy (2019)', rating: 8, quality: 'FHD' },
);

/** TMDB knows the name of one film. */
const shownNameOf = ({ name }: CatalogueTitle) => (name === 'Élan' ? 'Spirit' : name);

it.each([
  ['recent', '', [3, 2, 1, 4]],
  ['rated', '', [4, 2, 3, 1]],
  ['year', '', [3, 4, 1, 2]],
  ['az', '', [3, 4, 2, 1]],
  ['rated', ' ELAN ', [4, 2]],
  ['rated', 'spirit', [2]],
] as const)('orders a category page by %s with the search "%s"', (sort, query, ids) => {
  const sorted = doAtOnce(filterAndSortEntries(doAtOnce(gridEntriesOf(films, shownNameOf)), sort, query));
  expect(sorted.map(({ entry }) => entry.entry.id)).toEqual(ids);
});

it.each([
  ['rating', [4, 2, 1, 3]],
  ['recent', [2, 3, 1, 4]],
  ['quality', [2, 4, 1, 3]],
] as const)("orders a browser's grid by %s", (mode, ids) => {
  expect(doAtOnce(sortTitles(films, mode)).map(({ id }) => id)).toEqual(ids);
});

it('orders favourites by the ratings on their cards, although the playlist rates out of 5', () => {
  const [match] = filmsOf({ rating: 4.4 });
  const favourite = (title: string, rating: number) =>
    backendTitle({ id: title, title, kind: 'movie', rating });
  const favourites = [
    { item: favourite('unlisted', 6), match: null },
    { item: favourite('listed', 8.7), match: match! },
  ];
  expect(sortFavourites(favourites, 'rating').map(({ item }) => item.title)).toEqual(['listed', 'unlisted']);
});

it('offers only orders by something that a title has', () => {
  const ofList = filmsOf({ name: 'Dune (2021)' }, { name: 'Heat' });
  const withDate = [...ofList, ...filmsOf({ addedAt: '10', rating: 5 })];
  expect([ofList, withDate, []].map(offeredSorts)).toEqual([
    ['year', 'az'],
    ['recent', 'rated', 'year', 'az'],
    [],
  ]);
  expect(offeredModes(ofList, ['rating', 'recent', 'quality'])).toEqual(['recent']);
});

it('ends where the pages of a portal end, unless they come newest first', () => {
  const held = filmsOf(
    { name: 'Alien', rating: 8 },
    { name: 'Élan', rating: 9 },
    { name: 'Heat', rating: 7 },
    { name: 'Up' },
  );
  const idsOf = (brought: number[], order: PortalOrder) => {
    const onPages = held.filter(({ id }) => brought.includes(id));
    return beforePagesEnd(held, onPages, order).map(({ id }) => id);
  };
  expect(idsOf([1, 2], 'name')).toEqual([1, 2]);
  expect(idsOf([3], 'name')).toEqual([1, 2, 3]);
  expect(idsOf([1], 'rating')).toEqual([1, 2]);
  expect(idsOf([4], 'rating')).toEqual([1, 2, 3, 4]);
  expect(idsOf([1], 'added')).toEqual([1, 2, 3, 4]);
  expect(idsOf([], 'name')).toEqual([1, 2, 3, 4]);
});

it('sorts a long list in steps, like the built-in stable sort', () => {
  const items = Array.from({ length: 20_001 }, (_, at) => ({ at, key: (at * 7919) % 101 }));
  const compare = (a: { key: number }, b: { key: number }) => a.key - b.key;
  const work = sortInSteps(items, compare);
  expect(work.next().done).toBe(false);
  expect(doAtOnce(work).map(({ at }) => at)).toEqual(items.toSorted(compare).map(({ at }) => at));
});

it('takes curated lists of its kind from the stored feed, then from the backend, and none when that fails', async () => {
  const list = (id: string, kinds: TitleKind[], type: string | null = null) =>
    ({
      id,
      type,
      items: kinds.map((kind) => backendTitle({ id: kind, title: kind, kind })),
    }) as unknown as CuratedList;
  const feedOf = (...lists: CuratedList[]) => ({ lists }) as unknown as HomeFeed;
  const explorer = {
    readExplorerCache: async () =>
      feedOf(list('mine', ['series'], 'PERSONALIZED'), list('films', ['movie', 'movie'])),
    fetchExplorerAll: vi.fn(async () => feedOf(list('mixed', ['movie', 'series']))),
  };
  expect(await loadCuratedLists(explorer, 'movie')).toMatchObject([{ id: 'films', items: { length: 2 } }]);
  expect(explorer.fetchExplorerAll).not.toHaveBeenCalled();
  expect(await loadCuratedLists(explorer, 'series')).toMatchObject([
    { id: 'mixed', items: [{ kind: 'series' }] },
  ]);
  explorer.fetchExplorerAll.mockRejectedValue(new Failure('timeout'));
  expect(await loadCuratedLists(explorer, 'series')).toEqual([]);
});
