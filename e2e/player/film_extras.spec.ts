import type { Page } from '@playwright/test';
import { castOf } from '#local-services/world.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import {
  expectSubtitleFile,
  FILM,
  filmLaunch,
  loadWatchPage,
  play,
  propertyOf,
  recordTitleLinks,
  signInToWatch,
} from './film_page.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.use({ viewport: { width: 844, height: 390 } });

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/** Pauses, which opens X-Ray and keeps the controls from hiding. */
async function pause(page: Page) {
  await page.evaluate(() => watch.page.engine.pause());
  await expect(page.getByRole('region', { name: 'X-Ray' })).toBeVisible();
}

test('a download asks for the account and resumes; after a restart the file needs no request', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'reader');
  await play(page, filmLaunch(host));
  await pause(page);
  await button(page, 'Audio and subtitles').tap();
  await button(page, 'Search online').tap();
  await expect(button(page, /1080p\.WEB/)).toBeVisible();
  await button(page, /1080p\.WEB/).tap();
  await page.getByLabel('User name').fill('demo');
  const password = page.getByLabel('Password', { exact: true });
  await password.fill('wrong');
  await password.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Wrong user name or password.');
  await password.fill('demo');
  await password.press('Enter');
  await expectSubtitleFile(page, /1080p\.WEB/);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.evaluate(() => watch.page.engine.seek(193));
  await expect(page.getByText('welcome aboard')).toBeAttached();

  await page.evaluate(() => watch.services.profiles.persistTrackPreferences());
  const weather = (method: string, storm?: object) =>
    fetch(`${host.services}/weather`, { method, body: storm ? JSON.stringify(storm) : null });
  await weather('POST', { place: '/subtitles/', status: 503 });
  await loadWatchPage(page);
  await page.evaluate(async () => {
    const { profiles } = watch.services;
    await profiles.bootstrap();
    await profiles.restoreActiveProfile();
  });
  await play(page, filmLaunch(host));
  await expectSubtitleFile(page, /1080p\.WEB/);
  await pause(page);
  await button(page, 'Audio and subtitles').tap();
  await expect(button(page, /^EN · /)).toHaveAttribute('aria-pressed', 'true');
  await weather('DELETE');
});

test('a pause lists the cast, and choosing a title leaves the player with the position saved', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'curious');
  const opened = await recordTitleLinks(page);
  await play(page, { ...filmLaunch(host), startPositionMs: 120_000 });
  await pause(page);
  await button(page, castOf(FILM)[0]!.person.name).tap();
  await expect(page.getByText('In your playlist')).toBeAttached();
  const pausedAt = Number(await propertyOf(page, 'time-pos'));
  await page.getByRole('region', { name: 'X-Ray' }).locator('h3 + div > button').first().tap();
  await expect.poll(() => opened).toMatchObject([{ name: 'title', isPlayerOpen: false }]);
  expect(opened[0]!.title).not.toBe(FILM.names.en);
  expect(Math.abs((await page.evaluate(() => watch.progress.at(-1)![0])) - pausedAt)).toBeLessThan(2);
});
