/*
 * Drives the film player with keys alone in a built test page that is loaded afresh before either
 * test. One test takes a clip through its intro, pauses it and leaves; the other gives the player
 * an address that accepts a connection and sends nothing back. Both end by polling until the
 * playback service says that nothing plays.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.beforeEach(async ({ page }) => {
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
});

test('a film starts under its intro, obeys the remote and is left by Back', async ({ page }) => {
  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await page.keyboard.press('Enter'); // the intro keeps it
  await page.screenshot({ path: test.info().outputPath('intro.png') });
  const pause = page.getByRole('button', { name: 'Pause' });
  await expect(pause).toBeFocused();
  await page.screenshot({ path: test.info().outputPath('plays.png') });
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Play', exact: true })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);
});

test('a film that does not start says so and can be left', async ({ page }) => {
  // An empty handler keeps the connection open without an answer, so the player has to wait, where
  // a refused connection would fail at once.
  const silent = createServer(() => {});
  // Port 0 lets the system pick a free port, which can be read once 'listening' has fired.
  await once(silent.listen(0, '127.0.0.1'), 'listening');
  const { port } = silent.address() as AddressInfo;
  await page.evaluate((streamUrl) => watch.open({ streamUrl }), `http://127.0.0.1:${port}/film`);
  await expect(page.getByRole('button', { name: 'Back' })).toBeFocused();
  await expect(page.getByText('This is taking longer than usual')).toBeVisible();
  await page.screenshot({ path: test.info().outputPath('slow.png') });
  await page.keyboard.press('Enter');
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);
  silent.close();
});
