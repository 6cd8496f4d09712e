import type { BrowserContext, Page } from '@playwright/test';
import { serveFilm } from '#host/testing/film_server.ts';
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
  // The place is told every 15 s.
  await expect.poll(progress, { timeout: 60_000 }).toHaveLength(1);
  const told = (await position(page)) + 2;
  await expect.poll(() => position(page)).toBeGreaterThan(told);
  await page.goBack();
  await expect.poll(() => isWatched(page)).toBe(false);

  const [[atTimer, duration] = [0, 0], ...rest] = await progress();
  expect(Math.abs(duration - 600)).toBeLessThan(2);
  expect(atTimer).toBeGreaterThan(300);
  expect(rest).toHaveLength(1);
  expect(rest[0]![0]).toBeGreaterThanOrEqual(atTimer);
  expect(await position(page)).toBe(0);
});

test('a film shows its picture although another page has taken its frames ahead of time', async ({
  context,
  page,
}) => {
  const other = await context.newPage();
  await other.goto('/watch_page/index.html');
  await other.waitForFunction(() => 'watch' in globalThis);
  await other.evaluate(async () => {
    const frames = await watch.services.platform.preparePlayers();
    await fetch(`http://${location.hostname}${frames}?0`, { credentials: 'include' });
  });
  await page.evaluate(async () => {
    const picture = new Promise<void>((resolve) => {
      watch.onPicture = resolve;
    });
    watch.open({ streamUrl: watch.clip });
    await picture;
  });
});

test('players that are closed while they open leave nothing playing', async ({ page }) => {
  await page.evaluate(async () => {
    watch.open({ streamUrl: watch.clip });
    // The first player also waits for its scripts.
    while (watch.players.length === 0) await new Promise((resolve) => setTimeout(resolve, 5));
    watch.services.navigator.pop();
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

/** Presses a button of the controls, which hide on a timer that can fire before the tap on a busy machine. */
const press = (page: Page, name: string) =>
  expect(async () => {
    if (await page.getByTestId('controls').evaluate((element) => 'hidden' in element.dataset))
      await page.touchscreen.tap(195, 250);
    await page.getByRole('button', { name }).tap({ timeout: 2000 });
  }).toPass();

/** Opens a film and moves its picture to the small window, which is returned. */
async function openSmallWindow(context: BrowserContext, page: Page, streamUrl: string) {
  await page.evaluate((address) => watch.open({ streamUrl: address }), streamUrl);
  await page.getByRole('button', { name: 'Pause' }).waitFor();
  const small = context.waitForEvent('page');
  await press(page, 'Small window');
  await expect((await small).locator('canvas')).toBeVisible();
  return small;
}

test('the small window shows the subtitles, and its film ends when another one opens', async ({
  context,
  page,
}) => {
  const film = await serveFilm('e2e/support/clips/two_languages.mkv');
  const small = await openSmallWindow(context, page, `${film.origin}/film`);
  await expect(page.getByText('This is playing in the small window')).toBeVisible();
  await page.screenshot({ path: test.info().outputPath('elsewhere.png') });
  await page.evaluate(() => {
    const { engine, parts } = watch.page;
    parts.tracks.chooseSubtitle(engine.state.subtitleTracks[0]!);
    engine.seek(1);
  });
  await expect(small.locator('p')).not.toBeEmpty();
  await small.screenshot({ path: test.info().outputPath('small.png') });
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'A film' })).toHaveCount(0);

  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await page.getByRole('button', { name: 'Pause' }).waitFor();
  await expect.poll(() => position(page)).toBeGreaterThan(0);
  const states = await page.evaluate(() =>
    Promise.all(watch.players.map((player) => player.get('pause').catch(() => 'closed'))),
  );
  expect(states.filter((state) => state !== 'closed')).toEqual(['no']);
  expect(small.isClosed()).toBe(true);
  film.close();
});

test('a sheet of the player closes with it', async ({ page }) => {
  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await page.getByRole('button', { name: 'Pause' }).waitFor();
  await press(page, 'Audio and subtitles');
  const sheet = page.getByRole('region', { name: 'Audio and subtitles' });
  await expect(sheet).toBeVisible();
  await page.evaluate(() => watch.page.exitPlayer());
  await expect(sheet).toHaveCount(0);
  await expect(page.getByText('Home', { exact: true })).toBeVisible();
});

test('in a small window a film outlives its page, and ends with the window', async ({ context, page }) => {
  await openSmallWindow(context, page, await page.evaluate(() => watch.clip));
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'A film' })).toHaveCount(0);
  const left = await position(page);
  await expect.poll(() => position(page)).toBeGreaterThan(left + 1);
  await page.evaluate(() => watch.services.pictureInPicture.close());
  await expect.poll(() => isWatched(page)).toBe(false);
  await expect.poll(() => position(page)).toBe(0);
});
