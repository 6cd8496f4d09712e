import { expect, it } from 'vitest';
import { renderSignedIn } from './testing/render_signed_in.tsx';

it('keeps films for adults hidden when the provider moves some to a new category', async () => {
  const { services, embedded } = await renderSignedIn();
  const { films, hiddenCategories } = services;
  await films.waitForFreshItems();
  const adults = () => films.visibleItems().filter(({ isAdult }) => isAdult).length;
  const all = films.items.filter(({ isAdult }) => isAdult);
  const category = films.visibleCategories().find(({ id }) => id === all[0]?.categoryId)!;
  expect(adults()).toBe(all.length);
  await hiddenCategories.toggleHiddenCategories('movies', category.id);
  expect([all.length > 1, adults()]).toEqual([true, 0]);

  embedded.provider.catalogue.addCategory();
  await films.refreshItemsInBackground();
  const places = films.items.flatMap(({ isAdult, categoryId }) => (isAdult ? categoryId : []));
  expect([new Set(places).size, adults()]).toEqual([2, 0]);
});
