import { Hono } from 'hono';
import { serveSmallProvider } from '#app/testing/small_provider_server.ts';
import { listen } from '#local-services/listen.ts';
import { titleRoutes } from '#local-services/titles/routes.ts';
import { film, isReleased } from '#local-services/world.ts';
import { test as base, expect } from '../support/signed_in.ts';

/** A film database that also describes the lists of other providers than the demo's. */
const test = base.extend({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from it what is needed
  hostOptions: async ({}, use) => {
    const { address, close } = await listen(new Hono().route('/3', titleRoutes('key')));
    const settings = {
      KORVELLO_TMDB_URL: address,
      KORVELLO_TMDB_IMAGES_URL: address,
      KORVELLO_TMDB_KEY: 'key',
    };
    await use({ settings });
    await close();
  },
});
test.use({ demo: null });

const FILMS = Array.from({ length: 40 }, (_, at) => film(at))
  .filter((title) => isReleased(title))
  .slice(0, 17);

test('a film that a list without TMDB ids names in two languages has one tile wherever its tiles were seen before', async ({
  page,
  app,
}) => {
  test.slow();
  const { provider, close } = await serveSmallProvider({
    filmCategories: [{ category_id: '1', category_name: 'New films' }],
    films: FILMS.flatMap(({ names, year }, at) =>
      [`FR - ${names.fr} (${year})`, `EN - ${names.en} (${year})`].map((name, second) => ({
        id: 1 + 2 * at + second,
        name,
        category_id: '1',
        added: String(1_700_000_000 - 2 * at - second),
        stream_icon: 'http://127.0.0.1:9/poster.jpg',
      })),
    ),
  });
  await app.addPlaylist(provider.playlist);
  await app.open('Films');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const openCategory = () => page.getByRole('button', { name: /^New films/ }).click();
  const count = page.getByRole('paragraph').filter({ hasText: /^\d+ films$/ });
  await page.getByRole('button', { name: 'All categories' }).click();
  await openCategory();
  // Few films have been seen before.
  await expect(count).toHaveText(/^[23]\d films$/);
  const atFirst = await count.innerText();
  for (const { names } of FILMS) {
    await button(names.en).last().scrollIntoViewIfNeeded();
    // The French entry has been identified.
    await expect(button(names.fr)).toHaveCount(0);
  }
  // Nothing moves while the viewer looks at it.
  await expect(count).toHaveText(atFirst);
  await button('Back').click();
  await openCategory();
  await expect(count).toHaveText('17 films');
  await button('Back').click();
  // A second click at the same place could belong to the first.
  await page.keyboard.press('Escape');

  await app.openTab('Explore');
  const recent = page.getByRole('region', { name: 'Recently added' });
  for (const { names } of FILMS) {
    const tile = recent.getByRole('button', { name: names.en, exact: true });
    // Rows that come late move it out of view again.
    await expect(async () => {
      await tile.scrollIntoViewIfNeeded({ timeout: 1000 });
      expect(await tile.count()).toBe(1);
    }).toPass();
  }
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  for (const text of [FILMS[3]!.names.fr, FILMS[3]!.names.en]) {
    await page.getByRole('textbox', { name: 'Search' }).fill(text);
    await expect(
      page.getByRole('region', { name: 'Films' }).getByRole('button', { name: FILMS[3]!.names.en }),
    ).toHaveCount(1);
  }
  close();
});
