/*
 * Goes through the short series with the OK key alone, from the intro over the next episode to
 * season 2. The button that matters has to take the focus by itself, because the test moves it
 * nowhere.
 */
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { propertyOf, signInToWatch, waitForPicture } from './film_page.ts';
import { playShortSeries, seekTo } from './series_page.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

test('OK skips the intro, starts the next episode and goes on with season 2', async ({ page, host }) => {
  const pressFocused = async (name: string) => {
    // Enter goes to whatever has the focus, so the name is checked before the press.
    await expect(page.locator('[role=button]:focus')).toHaveText(name);
    await page.screenshot({ animations: 'disabled', path: test.info().outputPath(`${name}.png`) });
    await page.keyboard.press('Enter');
  };
  const expectEpisode = (id: string) => expect.poll(() => propertyOf(page, 'path')).toContain(id);
  await signInToWatch(page, host, 'sofa');
  await playShortSeries(page, host);
  await pressFocused('Skip intro');
  await expect.poll(async () => Number(await propertyOf(page, 'time-pos'))).toBeGreaterThan(44);
  // Waits for the controls to go, so that they do not hold the focus when the card appears.
  await page.waitForFunction(() => !watch.page.view.areTvControlsShown);

  await seekTo(page, 106);
  await pressFocused('Next episode');
  await expectEpisode('S1E2');
  await waitForPicture(page);
  await seekTo(page, 149);
  await pressFocused('Season 2');
  await expectEpisode('S2E1');
});
