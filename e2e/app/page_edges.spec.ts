import type { Locator } from '@playwright/test';
import { castOf, film } from '#local-services/world.ts';
import { expect, test } from '../support/signed_in.ts';

test.use({ viewport: { width: 1440, height: 900 }, hasTouch: false, isMobile: false });

const expectAtMargin = (content: Locator) =>
  expect.poll(async () => (await content.boundingBox())?.x).toBeCloseTo(64, 0);

test('every page begins at the same margin, and a category is left from its end', async ({
  page,
  host,
  app,
}) => {
  const heading = (name: string) => page.getByRole('heading', { name, exact: true });
  await app.open();
  await expectAtMargin(page.getByRole('heading', { name: /^(Today|Tonight)/ }));

  await app.openTab('Films');
  await expectAtMargin(page.getByRole('heading', { name: 'Top 10 this week' }));
  await page.getByRole('button', { name: 'All categories' }).click();
  await page.getByRole('button', { name: /^EN · Comedy, \d+ films/ }).click();
  const category = heading('EN · Comedy');
  await expectAtMargin(category);
  await expect(page.locator('[data-focus-list]').last().getByRole('button').first()).toBeVisible();
  await page.mouse.move(700, 600);
  await page.mouse.wheel(0, 100_000);
  await expect(category).not.toBeInViewport();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(category).toHaveCount(0);
  await page.getByRole('button', { name: 'Back', exact: true }).click();

  await app.openTab('Playlists');
  await expectAtMargin(page.getByRole('region', { name: 'Content', exact: true }));

  await host.openLink(`korvello://share?tmdb=${film(0).tmdbId}&type=movie`);
  await expectAtMargin(page.getByRole('button', { name: 'Watch', exact: true }));
  await page
    .getByRole('button', { name: castOf(film(0))[0]!.person.name })
    .first()
    .click();
  await expectAtMargin(heading('Duos'));
});
