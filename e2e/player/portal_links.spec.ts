/*
 * Plays an episode and then a film from a portal that the host process has told to honour one link
 * per box. The test asks for other links and kills the players along the way, and after such a
 * break expects playback to go on from the right second without an error message. Troubles are set
 * over HTTP on the host, while the player is steered and read inside the page, so the two have to
 * be put in step by polling.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { propertyOf, signInToWatch, waitForPicture } from './film_page.ts';

// The test kills the players itself, so this message belongs to a good run.
test.use({ hostOptions: { expectedError: /Players. ended with SIGKILL/ } });
test.beforeAll(() => buildPage('e2e/support/watch_page'));

const BOX = '00:1A:79:00:00:01';
const position = async (page: Page) => Number(await propertyOf(page, 'time-pos'));
const errorMessage = (page: Page) => page.evaluate(() => watch.page.view.errorMessage);

/** Seeks, and waits until the film has gone on from there for a second. */
async function expectPlaysFrom(page: Page, seconds: number) {
  await page.evaluate((to) => watch.page.parts.seek.to(to), seconds);
  await expectPlaysAfter(page, seconds);
}

/**
 * The window has two ends because a wrong place can lie on either side. After a seek to 600, a
 * position of 601.5 passes, a restart at 0 gives -600 and fails, and 700 fails as well.
 */
async function expectPlaysAfter(page: Page, seconds: number) {
  await expect
    .poll(async () => {
      const played = (await position(page)) - seconds;
      return played > 1 && played < 60;
    })
    .toBe(true);
  expect(await errorMessage(page)).toBeNull();
}

/** Asks for another link, which ends that of the film, as a long pause does. */
const endLink = (page: Page) =>
  page.evaluate(async () => {
    // The address that comes back is dropped, since asking for it is what matters. The films are
    // loaded first because items[0] is read from them.
    const { films, streamLocator, playlists } = watch.services;
    await films.loadItems();
    const item = { playlistId: playlists.activePlaylist!.id, id: `${films.items[0]!.id}` };
    await streamLocator.addressOf({ kind: 'movie', item, containerExtension: 'mkv' });
  });

test('films and episodes of a portal that honours only its newest link play on at their place', async ({
  page,
  host,
}) => {
  const control = (method: string, path: string, body?: object) =>
    fetch(`${host.services}/weather${path}`, { method, ...(body && { body: JSON.stringify(body) }) });
  await control('PATCH', '/troubles', { hasOneLinkPerBox: true });
  await signInToWatch(page, host, 'boxer', { mac: BOX });

  await page.evaluate(async () => {
    const { launcher, series } = watch.services;
    await series.loadItems();
    void launcher.play(watch.services, { kind: 'episode', series: series.items[0]! });
  });
  await waitForPicture(page);
  await expect.poll(() => page.evaluate(() => !!watch.page.view.episodeCursor?.nextEpisode)).toBe(true);
  const duration = await page.evaluate(() => watch.page.engine.state.durationSeconds);
  // Twelve seconds before the end is close enough for the up-next card. The seek back to 60 that
  // follows must work although the card was already showing.
  await page.evaluate((to) => watch.page.parts.seek.to(to), duration - 12);
  await expect.poll(() => page.evaluate(() => watch.page.view.isUpNextShown)).toBe(true);
  await expectPlaysFrom(page, 60);

  await endLink(page);
  await expectPlaysFrom(page, 600);
  await endLink(page);
  // Read before the crash, as there is no player to ask afterwards.
  const crashedAt = await position(page);
  await host.crashPlayers();
  await expectPlaysAfter(page, crashedAt);
  await page.evaluate(() => watch.page.exitPlayer());

  const other = await page.evaluate(() => {
    const { launcher, films } = watch.services;
    // Needs two versions that are not backups, so that one can play while another is made to fail.
    const film = films.items.find(({ versions }) => versions.filter(({ isBackup }) => !isBackup).length > 1)!;
    void launcher.play(watch.services, { kind: 'film', film });
    return film.versions.map(({ id }) => id);
  });
  await waitForPicture(page);
  await expectPlaysFrom(page, 300);
  const playing = await page.evaluate(() => watch.page.view.versionStreamId);
  const dead = other.find((id) => id !== playing)!;
  // The dot closes the number, so a place for 12 does not also fit 123.
  await control('POST', '', { place: `/movie/${dead}.`, status: 404 });
  await page.evaluate((id) => {
    const version = watch.page.view.versions.find((each) => each.id === id)!;
    void watch.page.parts.versions.switchStreamVersion(version);
  }, dead);
  await expect.poll(() => page.evaluate(() => watch.page.view.versionStreamId)).toBe(playing);
  // The film was already seen past 301, so getting beyond 302 means that it went on from there
  // instead of starting over.
  await expect.poll(() => position(page)).toBeGreaterThan(302);
  expect(await errorMessage(page)).toBeNull();
  await control('DELETE', '');
  await control('PATCH', '/troubles', { hasOneLinkPerBox: false });
});
