import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import {
  expectSubtitleFile,
  filmLaunch,
  play,
  playSeries,
  propertyOf,
  recordTitleLinks,
  waitForPicture,
} from './film_page.ts';
import { focused, moveTo, openOption, startWithRemote } from './film_remote.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

const position = async (page: Page) => Number(await propertyOf(page, 'time-pos'));

test('holding Right scrubs with one seek, Back undoes it, and X-Ray leads to another title', async ({
  page,
  host,
}) => {
  await startWithRemote(page, host, 'scrubber');
  const opened = await recordTitleLinks(page);
  await play(page, filmLaunch(host));
  await expect(focused(page)).toHaveAccessibleName('Pause');
  await expect(page.getByTestId('controls')).toHaveAttribute('inert');
  const jumps = await page.evaluate(() => watch.page.engine.jumps);
  const before = await position(page);
  await page.keyboard.down('ArrowRight');
  await expect(page.getByTestId('scrub')).toContainText(/\+0[1-9]:/);
  await expect(page.getByRole('complementary')).toHaveCount(0);
  await page.keyboard.up('ArrowRight');
  await expect(page.getByRole('status')).toContainText('Back to');
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => watch.page.engine.jumps)).toBe(jumps + 2);
  await expect.poll(() => position(page)).toBeLessThan(before + 30);
  await page.waitForFunction(() => watch.page.engine.state.isPlaying && !watch.page.engine.state.isBuffering);

  await page.keyboard.press('MediaPlayPause');
  await expect(page.getByRole('complementary', { name: 'In this title' })).toBeVisible();
  await openOption(page, 'X-Ray');
  await expect(focused(page)).toHaveText('Cast');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(page.getByText('In your playlist')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  const title = await focused(page).getAttribute('aria-label');
  const pausedAt = await position(page);
  await page.keyboard.press('Enter');
  await expect.poll(() => opened).toMatchObject([{ name: 'title', title, isPlayerOpen: false }]);
  expect(Math.abs((await page.evaluate(() => watch.progress.at(-1)![0])) - pausedAt)).toBeLessThan(2);
});

test('online subtitles follow to the next episode, and the sleep timer stops at its end', async ({
  page,
  host,
}) => {
  await startWithRemote(page, host, 'sleeper');
  await playSeries(page);
  await openOption(page, 'Audio and subtitles');
  await moveTo(page, 'ArrowDown', 'Search online');
  await page.keyboard.press('Enter');
  await moveTo(page, 'ArrowDown', 'S01E01.1080p.WEB');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText('on your phone');
  await page.evaluate(() => watch.services.onlineSubtitles.saveAccount('demo', 'demo'));
  await page.keyboard.press('Enter');
  await expectSubtitleFile(page, /S01E01/);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await openOption(page, 'Episodes');
  await expect(focused(page)).toContainText('Now playing');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => watch.page.view.episode?.episodeNum === 2);
  await waitForPicture(page);
  // The stream has English subtitles of its own, which take the place of a second download.
  await expect.poll(() => propertyOf(page, 'current-tracks/sub/lang')).toBe('eng');

  await openOption(page, 'Sleep timer');
  await moveTo(page, 'ArrowDown', 'At the end of the episode');
  await page.keyboard.press('Enter');
  await page.evaluate(() => watch.page.engine.seek(597));
  await page.waitForFunction(() => watch.page.isDisposed);
  expect(await page.evaluate(() => watch.page.view)).toMatchObject({
    episode: { episodeNum: 2 },
    isUpNextShown: false,
  });
});
