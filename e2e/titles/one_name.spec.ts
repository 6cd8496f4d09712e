import type { Locator } from '@playwright/test';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';
import { beginFilms, pictureOf } from './films_of_other_languages.ts';

test('films of other languages have one name and one picture from the home to the player, and are found by each name', async ({
  page,
  app,
}) => {
  test.slow();
  const films = await beginFilms(app);
  const heading = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
  const region = (name: string) => page.getByRole('region', { name, exact: true });
  const tileOf = (rail: Locator, name: string) => rail.getByRole('button', { name, exact: true });
  const begun = region('Continue watching');
  // A name that a busy machine finds too late shows when the tile is drawn again.
  await expect(async () => {
    await app.open();
    await begun.scrollIntoViewIfNeeded();
    // The film that was begun last comes first. A rail holds only the tiles that are near.
    for (const { name } of films.toReversed())
      await tileOf(begun, name).scrollIntoViewIfNeeded({ timeout: 10_000 });
  }).toPass();

  await app.openTab('Films');
  const favourites = region('Favourites');
  const pictures = new Map<string, string>();
  for (const { name } of films) {
    const tile = tileOf(favourites, name);
    await tile.scrollIntoViewIfNeeded();
    pictures.set(name, await pictureOf(tile));
    // A mouse would bring up the arrows of the rail, which can cover the tile.
    await tile.tap();
    await expect(heading(name)).toBeAttached();
    // The browser loses its own Back while it is still on the way to the page's history entry.
    await page.getByRole('button', { name: 'Back', exact: true }).last().click();
    await expect(heading(name)).toHaveCount(0);
  }

  // Another one than that which was begun last.
  const { name } = films.at(-2)!;
  await tileOf(favourites, name).tap();
  await expect(heading(name)).toBeAttached();
  await page.getByRole('button', { name: /^Resume · / }).click();
  await expectMovingPicture(page);
  await expect(heading(name).last()).toBeAttached();
  await page.goBack();
  await expect(page.locator('canvas')).toHaveCount(0);

  await app.open();
  await begun.scrollIntoViewIfNeeded();
  await expect(begun.getByRole('button').first()).toHaveAccessibleName(name);

  await page.getByRole('button', { name: 'Search', exact: true }).click();
  for (const film of films)
    for (const text of film.names) {
      await page.getByRole('textbox', { name: 'Search' }).fill(text);
      const hit = region('Films').getByRole('button', { name: film.name });
      await expect(hit, text).toBeVisible();
      await expect.poll(() => pictureOf(hit), text).toBe(pictures.get(film.name));
    }
});
