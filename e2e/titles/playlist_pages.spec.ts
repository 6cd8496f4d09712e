/*
 * Opens a film and a series through share links and checks their pages with the mouse. The film
 * test first makes the servers fail, then clears the failures and retries on the same page, while
 * the series test goes from an episode button to the player.
 */
import { film, series } from '#local-services/world.ts';
import { expect, test } from '../support/signed_in.ts';

test('a shared film recovers from failing servers, lists its collection first and collapses into a bar', async ({
  page,
  host,
  app,
}) => {
  const { tmdbId, names } = film(0);
  await app.open();
  // Both failures have to be in place before the link opens, since the page asks for its details
  // on opening.
  await app.weather.on('action=get_vod_info', { status: 503 });
  await app.weather.on('/player/vod/movie/', { status: 503 });
  await host.openLink(`korvello://share?tmdb=${tmdbId}&type=movie`);
  await expect(page.getByRole('heading', { level: 1, name: names.en })).toBeAttached();
  await expect(page.getByText('This film could not be loaded')).toBeVisible();

  await app.weather.clear();
  await page.getByRole('button', { name: 'Try again' }).click();
  const related = page.getByRole('region', { name: 'More like this' });
  await expect(related.getByRole('button').first()).toHaveAccessibleName(film(1).names.en);
  const barTitle = page.locator('[data-title]');
  await expect(barTitle).toHaveCSS('opacity', '0');
  // Scrolling to the related films moves the heading away, and the title in the bar fades in
  // instead.
  await related.evaluate((section) => section.scrollIntoView());
  await expect(barTitle).toHaveCSS('opacity', '1');
});

test('an episode of a series page opens in the player', async ({ page, host, app }) => {
  await app.open();
  await host.openLink(`korvello://share?tmdb=${series(5).tmdbId}&type=series`);
  // The word boundary keeps "Episode 20" from matching as well.
  await page.getByRole('button', { name: /^Episode 2\b/ }).click();
  await expect(page.getByText(/S1 E2/).first()).toBeAttached();
});
