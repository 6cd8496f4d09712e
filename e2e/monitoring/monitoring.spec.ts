/*
 * Shows what a user sees when a server fails. The first test forces checks of the provider under
 * different faked answers, then follows the resulting outage by touch from the health chip to the
 * library. The second takes the backend itself down before the page opens and brings it back while
 * the banner is showing.
 */
import { expect, test } from '../support/signed_in.ts';

test('the health chip leads to an outage of the provider and on to the library', async ({ page, app }) => {
  const check = () => app.call(`POST /monitoring/force/${app.playlistId}`);
  // Silence alone is an outage only after a minute.
  await app.weather.on('/player_api.php', { body: '{"user_info":{"auth":0}}' });
  await check();
  // Bad, bad, good: the two failed checks in a row must count as one outage, which the third check
  // ends.
  await app.weather.on('/player_api.php', { status: 503 });
  await check();
  await app.weather.clear();
  await check();

  await app.open();
  await page.getByRole('button', { name: 'State of the provider' }).tap();
  await expect(page.getByText('1 outage in the last 7 days')).toBeVisible();
  await expect(page.getByRole('region', { name: 'Outage history' })).toContainText(
    'The server did not answer',
  );
  await page.getByRole('img', { name: 'Uptime' }).tap();
  await expect(page.getByRole('tooltip')).toContainText('No data');

  await page.getByRole('region', { name: 'Content overview' }).getByText('Series').tap();
  await expect(page.getByRole('button', { name: /^\d+ Series/, pressed: true })).toBeVisible();
});

test('a banner shows while the backend refuses connections, and leaves a minute after its return', async ({
  page,
  app,
  backend,
}) => {
  // A minute passes in three seconds. With Playwright's clock the banner's exit animation would stall.
  await page.addInitScript(() => {
    // The browser's own function is kept in a local constant, or the replacement would call itself
    // without end. Intervals of exactly 60,000 ms shrink to 3,000, and others keep their length.
    const { setInterval } = window;
    const setFaster = (run: () => void, ms?: number) => setInterval(run, ms === 60_000 ? 3000 : ms);
    Object.assign(window, { setInterval: setFaster });
  });
  backend.goDown();
  await app.open();
  const banner = page.getByRole('alert').filter({ hasText: 'cannot be reached' });
  await expect(banner).toBeVisible();
  await banner.getByRole('button', { name: 'Try again' }).tap();
  await expect(banner).toContainText('Still no connection.');

  // Nothing is tapped after this, so the page has to notice the return by itself.
  backend.comeBack();
  await expect(banner).toHaveCount(0);
});
