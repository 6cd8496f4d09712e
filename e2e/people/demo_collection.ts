/*
 * Gives the people tests a star and a collection of three titles whose marks are known beforehand.
 * The collection is opened by replacing the explorer's answer inside the page, so the page must
 * expose `watch` and be signed in. The marks are checked separately, which lets a caller repeat
 * that in another layout.
 */
import { expect, type Page } from '@playwright/test';
import { castOf, film } from '#local-services/world.ts';

export const STAR = castOf(film(0))[0]!.person;

/** Every page of a film of the star's first saga lists the star in its cast. */
export const expectFilmPage = (page: Page) =>
  expect(page.getByRole('button', { name: new RegExp(`^${STAR.name}`) }).first()).toBeAttached();

/** The demo playlist lacks the second one. */
export const TITLES = [film(0), film(10_000), film(3)];

export async function openDemoCollection(page: Page) {
  const titles = TITLES.map(({ kind, tmdbId, names, posterPath }) => ({
    type: kind,
    tmdbId,
    title: names.en,
    posterPath,
  }));
  const lists = [{ id: 'mixed', title: 'Mélange', titleEn: 'Mixed', items: titles }];
  await page.evaluate(
    (feed) => {
      const { explorerService, titleLinks } = watch.services;
      // Bound to its owner, because it is called later as a bare function for the other paths.
      const get = explorerService.api.get.bind(explorerService.api);
      explorerService.api.get = async (path, options) =>
        path === '/explorer/all' ? feed : get(path, options);
      // An empty cache makes the service ask for the feed replaced above.
      explorerService.readExplorerCache = async () => null;
      void titleLinks.open('collection', { id: 'mixed' });
    },
    { lists },
  );
  await expect(page.getByRole('heading', { name: 'Mixed' })).toBeVisible();
  // The marks depend on the playlist's films, so these are loaded before anyone checks them.
  await page.evaluate(() => watch.services.films.loadItems());
}

export async function expectTitlesAndMarks(page: Page) {
  for (const [index, { names }] of TITLES.entries()) {
    const mark = page.getByRole('button', { name: names.en }).getByRole('img');
    await expect(mark).toHaveAccessibleName(index === 1 ? 'Not in your playlist' : 'In your playlist');
  }
}
