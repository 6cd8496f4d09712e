import { expect, it, vi } from 'vitest';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import { PortalSource } from './portal_source.ts';

/** Each category holds two films: one of its own, and one that stands in all of them. */
const portal = {
  refusesList: () => false,
  knownPortalCategories: async () =>
    ['3', '5', '7', '9'].map((id) => ({ category_id: id, category_name: id, is_adult: id === '5' })),
  /** In a category that is not among the first ones. */
  newestTitles: async () => ({
    items: groupRows('movie', [{ stream_id: 200, name: 'Film 200', category_id: '99' }]),
    described: [],
  }),
  loadPortalVodPage: vi.fn(async (id: string) => ({
    films: groupRows(
      'movie',
      [Number(id), 100].map((film) => ({ stream_id: film, name: `Film ${film}`, category_id: id })),
    ),
    series: [],
    nextPage: 2,
    total: 500,
    ids: [Number(id), 100],
  })),
};
const request = {
  key: null,
  isBackground: false,
  held: () => [],
  isWanted: () => true,
  reuseItem: <Item>(item: Item) => item,
};
const open = (isLowTierTv: boolean) =>
  new PortalSource({
    client: portal as unknown as PortalClient,
    isLowTierTv,
    hiddenCategories: { hidden: () => [] },
  });

it('begins with the newest films and some of the first categories, and knows how each goes on', async () => {
  const source = open(false);
  const films = await source.fetchItems('movie', request);
  expect(films).toMatchObject({
    items: [
      { id: 200 },
      { id: 3 },
      // Found in all of its categories, though it came three times.
      { id: 100, categoryIds: ['3', '7', '9'] },
      { id: 7 },
      { id: 9 },
    ],
  });
  await source.pagers.movie.loadCategoryPages('7', () => {}, { loadMore: true });
  expect(portal.loadPortalVodPage).toHaveBeenLastCalledWith('7', 120, 2, 'added');
});

it('answers nothing when another playlist is in use by then', async () => {
  expect(await open(true).fetchItems('movie', { ...request, isWanted: () => false })).toBeNull();
});
