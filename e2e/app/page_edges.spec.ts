/*
 * Measures the left edge of the first content on one page after another, in three window widths,
 * and compares it with one margin per width. The pages are visited in a single session, so each
 * must be left before the next tab can be opened. On the way, a category is scrolled to its end
 * and left by its Back button.
 */
import type { Locator } from '@playwright/test';
import { castOf, film } from '#local-services/world.ts';
import { expect, test } from '../support/signed_in.ts';

test.use({ viewport: { width: 1440, height: 900 }, hasTouch: false, isMobile: false });

test('every page begins at the same line in any window, and a category is left from its end', async ({
  page,
  host,
  app,
}) => {
  // The window is left at the last width, 1440, which is the one the test started with and the one
  // the later mouse position assumes.
  const expectAtMargin = async (...contents: Locator[]) => {
    for (const [width, margin] of [
      [2560, 85],
      [1920, 64],
      [1440, 64],
    ] as const) {
      await page.setViewportSize({ width, height: 900 });
      for (const content of contents)
        await expect.poll(async () => (await content.boundingBox())?.x).toBeCloseTo(margin, 0);
    }
  };
  const heading = (name: string | RegExp) => page.getByRole('heading', { name, exact: true });
  const watch = page.getByRole('button', { name: 'Watch', exact: true });
  // The other tabs stay in the document but are inert, so a search without this limit could find
  // their buttons as well.
  const tab = page.locator('[data-tab]:not([inert])');
  await app.open();
  const avatar = page.getByRole('banner').getByRole('button').first();
  await expectAtMargin(avatar, tab.locator(watch), heading(/^(Today|Tonight)/));

  await app.openTab('Films');
  await expectAtMargin(tab.locator(watch), heading(/^Top 10 this week/));
  await page.getByRole('button', { name: 'All categories' }).click();
  await page.getByRole('button', { name: /^EN · Comedy, \d+ films/ }).click();
  const category = heading('EN · Comedy');
  await expectAtMargin(category);
  // Without loaded films there would be nothing to scroll, and the heading would stay in view.
  await expect(page.locator('[data-focus-list]').last().getByRole('button').first()).toBeVisible();
  await page.mouse.move(700, 600);
  // The distance is far greater than the window, so that one turn carries the list well away from
  // its heading. The Back button must still be within reach there.
  await page.mouse.wheel(0, 100_000);
  await expect(category).not.toBeInViewport();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(category).toHaveCount(0);
  // A second click at the same place could belong to the first.
  await page.keyboard.press('Escape');

  await app.openTab('TV');
  await expectAtMargin(tab.getByRole('button', { name: /^All/ }));
  await app.openTab('Agenda');
  await expectAtMargin(heading('Never miss what you love'));
  await app.openTab('Playlists');
  await expectAtMargin(page.getByRole('region', { name: 'Content', exact: true }));

  await host.openLink(`korvello://share?tmdb=${film(0).tmdbId}&type=movie`);
  const cast = page.getByRole('region', { name: 'Cast' });
  // The poster stands at the start, with the name beside it.
  const poster = page
    .locator('header', { has: page.getByRole('heading', { level: 1 }) })
    .locator('span > * img');
  await expectAtMargin(poster.last(), cast.getByRole('button').first());
  await page
    .getByRole('button', { name: castOf(film(0))[0]!.person.name })
    .first()
    .click();
  // This heading belongs to the person's page, which the click on the first cast member of the
  // same film opens.
  await expectAtMargin(heading('Duos'));
});
