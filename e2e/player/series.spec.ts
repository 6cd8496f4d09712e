/*
 * Covers the player on a touch screen of phone size and in a desktop window, mostly with the short
 * made-up series that playShortSeries opens. The tests seek close to the points where something
 * should happen, such as the up-next card or the end of a season, and then read from the player
 * which file, language and position it has. The episode and version can be told from the path,
 * because the addresses of the series carry both. The last test leaves the series aside and opens
 * trailers.
 */
import type { Page } from '@playwright/test';
import type { TouchControls } from '../../src/features/player/touch/touch_controls.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { expectSubtitleFile, loadWatchPage, propertyOf, signInToWatch, waitForPicture } from './film_page.ts';
import { playShortSeries, seekTo } from './series_page.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.use({ viewport: { width: 844, height: 390 } });

/**
 * A plain string also matches as part of a longer name and in either case, so names such as "Next"
 * and "Back" are given as anchored patterns.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/**
 * The value is turned into text first, so one that is not there yet reads as "null" or "undefined"
 * and the poll simply goes on.
 */
const expectProperty = (page: Page, property: string, value: RegExp, options = {}) =>
  expect.poll(async () => `${await propertyOf(page, property)}`, options).toMatch(value);
/** The controls hide on a timer, which on a busy machine can fire before a tap. */
const keepControls = (page: Page) =>
  page.evaluate(() => {
    const controls = watch.page.controls as TouchControls;
    controls.showControls();
    // Without the hold, the controls could hide again between two taps of the same test.
    controls.hold();
  });

test('skips the intro, counts down to the next episode, and goes on with season 2', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'binger');
  await playShortSeries(page, host);
  await keepControls(page);
  await expect(button(page, 'Skip intro')).toBeVisible();
  await button(page, 'Skip intro').tap();
  await expect.poll(async () => Number(await propertyOf(page, 'time-pos'))).toBeGreaterThan(44);
  await expect(button(page, 'Skip intro')).toHaveCount(0);

  await seekTo(page, 106);
  await expect(page.getByRole('region', { name: 'Up next' })).toContainText('S1 E2');
  // The countdown runs in real time.
  await expectProperty(page, 'path', /S1E2$/, { timeout: 60_000 });
  // The countdown ended the episode, well before the file did.
  expect(await page.evaluate(() => watch.progress.at(-1)![0])).toBeLessThan(149);
  await waitForPicture(page);
  // Episode 2 is the last of its season, so Next is disabled even though a second season exists.
  await expect(button(page, /^Next$/)).toBeDisabled();
  await button(page, 'More').tap();
  await button(page, 'Episodes').tap();
  await expect(button(page, 'Ep. 2')).toHaveAttribute('aria-current', 'true');

  await seekTo(page, 149);
  await expect(page.getByText('You finished season 1')).toBeVisible();
  await button(page, 'Season 2').tap();
  await expectProperty(page, 'path', /S2E1$/);
});

test('keeps French and the subtitle file through a version switch, and French into the next episode', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'francophile');
  // The search for subtitles further down uses this account, so it is set before the series opens.
  await page.evaluate(() =>
    watch.services.http.post('/subtitles/account', { username: 'demo', password: 'demo' }),
  );
  await playShortSeries(page, host);
  await keepControls(page);
  await expectProperty(page, 'current-tracks/audio/lang', /eng/);
  await page.evaluate(() => {
    const { engine, parts } = watch.page;
    // The prefix accepts "fr" as well as "fra" or "fre", and a track without a language is passed
    // over.
    parts.tracks.chooseAudio(engine.state.audioTracks.find(({ language }) => language?.startsWith('fr'))!);
  });
  await button(page, 'Audio and subtitles').tap();
  await button(page, 'Search online').tap();
  await button(page, /1080p\.WEB/).tap();
  await expectSubtitleFile(page, /1080p\.WEB/);
  await seekTo(page, 50);
  // The switch continues from the position that the engine knows, so that has to reach 50 first.
  // Otherwise the check for more than 49 afterwards could fail.
  await page.waitForFunction(() => watch.page.engine.state.positionSeconds >= 50);

  await button(page, 'Quality: 720p').tap();
  await expect(page.getByRole('menu')).toContainText('Continues from where you are');
  await page.getByRole('menuitemradio', { name: 'SD' }).tap();
  await expect(button(page, 'Quality: SD')).toBeEnabled();
  // This version is announced as mp4, and that address leads to no clip, so arriving at the .mkv
  // one also shows that the player tried the second container.
  await expectProperty(page, 'path', /sd\/150\.mkv\?episode=S1E1/);
  await expectProperty(page, 'current-tracks/audio/lang', /fr/);
  await expectSubtitleFile(page, /1080p\.WEB/);
  expect(Number(await propertyOf(page, 'time-pos'))).toBeGreaterThan(49);
  await expect(button(page, 'Try again')).toHaveCount(0);

  // One second before the end, the episode runs out and the next one starts. It must keep both the
  // SD version and the French sound.
  await seekTo(page, 149);
  await expectProperty(page, 'path', /sd\/150\.mkv\?episode=S1E2/);
  await waitForPicture(page);
  await expectProperty(page, 'current-tracks/audio/lang', /fr/);
});

test('in a desktop window the mouse shows the controls, Space pauses and Tab reaches them', async ({
  page,
  host,
}) => {
  await loadWatchPage(page);
  await playShortSeries(page, host);
  const controls = page.getByTestId('controls');
  await expect(controls).toHaveAttribute('data-hidden');
  await page.mouse.move(300, 200);
  await expect(controls).not.toHaveAttribute('data-hidden');
  // The first Space has to pause and the second has to resume.
  for (const pause of [/yes/, /no/]) {
    await page.keyboard.press('Space');
    await expectProperty(page, 'pause', pause);
  }
  await page.keyboard.press('Tab');
  await expect(button(page, /^Back$/)).toBeFocused();
});

test('a demo trailer plays in its sheet, and another one offers YouTube', async ({ page }) => {
  await loadWatchPage(page);
  await page.evaluate(() => watch.openTrailer('demo_000001'));
  const video = page.frameLocator('iframe').locator('video');
  // A readyState above 0 means that the video has loaded at least its metadata.
  await expect
    .poll(() => video.evaluate((element: HTMLVideoElement) => element.readyState))
    .toBeGreaterThan(0);
  await expect(page.getByText('Loading the trailer')).toHaveCount(0);
  await button(page, 'Close').tap();
  await expect(page.locator('iframe')).toHaveCount(0);
  await page.setViewportSize({ width: 390, height: 844 });
  await page.evaluate(() => watch.openTrailer('https://youtu.be/abcDEF123_-'));
  await expect(page.getByRole('alert')).toContainText('You can watch it on YouTube');
});
