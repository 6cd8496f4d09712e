import type { Page } from '@playwright/test';
import { buildPage } from './build_page.ts';
import { expect, test } from './test.ts';

test.beforeAll(() => buildPage('e2e/watch_page'));
test.beforeEach(async ({ page }) => {
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
});

const isWatched = (page: Page) => page.evaluate(() => watch.services.playback.isPlaying);

test('a film plays, pauses and closes', async ({ page }) => {
  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await page.getByRole('button', { name: 'Pause' }).tap();
  await page.getByRole('button', { name: 'Play', exact: true }).waitFor();
  await page.screenshot({ path: test.info().outputPath('paused.png') });
  expect(await isWatched(page)).toBe(true);
  await page.getByRole('button', { name: 'Close the player' }).tap();
  await expect(page.getByRole('heading', { name: 'A film' })).toHaveCount(0);
  await expect.poll(() => isWatched(page)).toBe(false);
});
