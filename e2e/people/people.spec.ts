/*
 * Follows an actor by mouse and touch through the pages that lead to and from them. The first test
 * opens a favourite actor once with the backend's filmography failing and once with it back, then
 * goes on to a marathon and the shared films. The other two run on a page built for them that
 * exposes `watch`, where the test can pause the player or replace answers directly.
 */
import { castOf } from '#local-services/world.ts';
import { FILM, filmLaunch, play, signInToWatch } from '../player/film_page.ts';
import { buildPage } from '../support/build_page.ts';
import { openFavouritesSheet } from '../support/favourites_sheet.ts';
import { expect, test } from '../support/signed_in.ts';
import { test as withTestPage } from '../support/test.ts';
import { expectFilmPage, expectTitlesAndMarks, openDemoCollection, STAR } from './demo_collection.ts';

test('a favourite actor comes from TMDB while the backend fails, and leads to a marathon and to shared films', async ({
  page,
  app,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name }).first();
  const heading = (name: string | RegExp) => page.getByRole('heading', { name, level: 1 });
  const openFromFavourites = async () => {
    await openFavouritesSheet(page, 'Stars');
    await button(STAR.name).click();
  };
  await app.call('POST /favorites/stars', { tmdbId: STAR.tmdbId, starName: STAR.name });
  // Fails the filmography alone, so the favourite itself still comes from the backend.
  await app.weather.on('/filmography', { status: 503 });
  await app.open();
  await page.getByRole('button', { name: 'Me', exact: true }).click();
  await button(/\d Favourite/).click();
  await openFromFavourites();
  await expect(page.getByRole('region', { name: 'Career' })).toBeVisible();
  // Only the backend knows the partners.
  await expect(page.getByRole('region', { name: 'Duos' })).toHaveCount(0);

  await app.weather.clear();
  // The page is left and opened again, so that it asks for the filmography anew.
  await button('Back').click();
  await openFromFavourites();
  // The layout changes between 899 and 900 pixels: "Also in" exists at the first width and is gone
  // at the second.
  await page.setViewportSize({ width: 899, height: 800 });
  await expect(button(/^Also in/)).toBeAttached();
  await page.setViewportSize({ width: 900, height: 800 });
  await expect(button(/^Also in/)).toHaveCount(0);

  await button(/ saga$/).click();
  await expect(heading(/ saga$/)).toBeVisible();
  await button(/^Start/).click();
  await expectFilmPage(page);
  await button('Back').click();
  await expect(heading(/ saga$/)).toBeVisible();
  // A second click at the same place could belong to the first.
  await page.keyboard.press('Escape');
  await button(/^With /).click();
  // The digit after the title must not be zero, so an empty list of shared films would fail.
  await expect(heading(/^Films together [1-9]/)).toBeVisible();
});

withTestPage.describe(() => {
  withTestPage.beforeAll(() => buildPage('e2e/support/watch_page'));

  withTestPage('X-Ray opens an actor above the paused film', async ({ page, host }) => {
    const { name } = castOf(FILM)[0]!.person;
    await signInToWatch(page, host, 'fan');
    await play(page, filmLaunch(host));
    // Pausing through the engine doesn't depend on the controls being visible, and X-Ray is
    // expected above a paused film.
    await page.evaluate(() => watch.page.engine.pause());
    await page.getByRole('button', { name }).tap();
    await page.getByRole('button', { name: 'Filmography' }).tap();
    await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
    await expect(page.getByRole('region', { name: 'Career' })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).tap();
    await expect(page.getByRole('region', { name: 'X-Ray' })).toBeVisible();
  });

  withTestPage('a collection has the same titles and marks in both layouts', async ({ page, host }) => {
    await signInToWatch(page, host, 'collector');
    await openDemoCollection(page);
    await expectTitlesAndMarks(page);
    // The wide layout is recognised by its own heading. Waiting for it keeps the second round of
    // marks from reading the narrow one.
    await page.setViewportSize({ width: 1300, height: 800 });
    await expect(page.getByRole('heading', { name: 'In this collection' })).toBeVisible();
    await expectTitlesAndMarks(page);
  });
});
