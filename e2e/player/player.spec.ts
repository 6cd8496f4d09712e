import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.beforeEach(async ({ page }) => {
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
});

const isWatched = (page: Page) => page.evaluate(() => watch.services.playback.isPlaying);
/** Reads the value from libmpv. */
const position = (page: Page) =>
  page.evaluate(async () =>
    Number(
      await watch.players
        .at(-1)
        ?.get('time-pos')
        .catch(() => null),
    ),
  );

test('a film goes on where the viewer left it, and tells how far he is', async ({ page }) => {
  await page.evaluate(() => watch.open({ streamUrl: watch.clip, startPositionMs: 300_000 }));
  await expect.poll(() => position(page)).toBeGreaterThan(300);
  await page.screenshot({ path: test.info().outputPath('start.png') });
  expect(await isWatched(page)).toBe(true);
  const progress = () => page.evaluate(() => watch.progress);
  await expect.poll(progress, { timeout: 20_000 }).toHaveLength(1);
  const told = (await position(page)) + 2;
  await expect.poll(() => position(page)).toBeGreaterThan(told);
  await page.goBack();
  await expect.poll(() => isWatched(page)).toBe(false);

  const [[atTimer, duration] = [0, 0], ...rest] = await progress();
  expect(Math.abs(duration - 600)).toBeLessThan(2);
  expect(atTimer).toBeGreaterThan(305);
  expect(rest).toHaveLength(1);
  expect(rest[0]![0]).toBeGreaterThanOrEqual(atTimer);
  expect(await position(page)).toBe(0);
});

test('players that are closed while they open leave nothing playing', async ({ page }) => {
  await page.evaluate(async () => {
    for (const waitMs of [0, 5, 30, 80, 200, 500]) {
      watch.open({ streamUrl: watch.clip });
      await new Promise((resolve) => setTimeout(resolve, waitMs));
      watch.services.navigator.pop();
    }
  });
  await expect.poll(() => isWatched(page)).toBe(false);
  const answers = await page.evaluate(() =>
    Promise.all(watch.players.map((player) => player.get('time-pos').catch((error: Error) => error.message))),
  );
  expect(new Set(answers)).toEqual(new Set(['This player ended.']));
});

test('in a small window a film outlives its page, and ends with the window', async ({ context, page }) => {
  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await page.getByRole('button', { name: 'Pause' }).waitFor();
  const small = context.waitForEvent('page');
  // The controls hide on a timer, which on a busy machine can fire before the tap.
  await expect(async () => {
    if (await page.getByTestId('controls').evaluate((element) => 'hidden' in element.dataset))
      await page.touchscreen.tap(195, 250);
    await page.getByRole('button', { name: 'Small window' }).tap({ timeout: 2000 });
  }).toPass();
  await expect((await small).locator('canvas')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'A film' })).toHaveCount(0);
  const left = await position(page);
  await expect.poll(() => position(page)).toBeGreaterThan(left + 1);
  await page.evaluate(() => watch.services.pictureInPicture.close());
  await expect.poll(() => isWatched(page)).toBe(false);
  await expect.poll(() => position(page)).toBe(0);
});
