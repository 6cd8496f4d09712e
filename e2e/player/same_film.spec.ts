/*
 * Checks that the player stays with the right film or episode when files are missing, when the
 * players are killed, and when a second film is started on top of the first. The tests sign in,
 * start something through the launcher, wait for a picture, and then cause the disturbance.
 * Addresses, ids and error messages read from the page show which file plays afterwards. Server
 * faults are set and cleared through the host's weather service.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/test.ts';
import { propertyOf, signInToWatch, waitForPicture } from './film_page.ts';

test.use({ hostOptions: { expectedError: /Players. ended with SIGKILL/ } });
test.beforeAll(() => buildPage('e2e/support/watch_page'));

const tell = (host: HostProcess, method: string, body?: object) =>
  fetch(`${host.services}/weather`, { method, ...(body && { body: JSON.stringify(body) }) });
const position = async (page: Page) => Number(await propertyOf(page, 'time-pos'));
/**
 * Both checks are retried together, so an error that clears up while the player tries another
 * address is tolerated, but a lasting one is not.
 */
const playsWithoutError = (page: Page) =>
  expect(async () => {
    expect(await page.evaluate(() => watch.page.view.errorMessage)).toBeNull();
    expect(await position(page)).toBeGreaterThan(1);
  }).toPass();

test('three episodes in a row play over the only connection, although the provider lists other files', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'only', { viewer: 'single' });
  await page.evaluate(async () => {
    const { launcher, series } = watch.services;
    await series.loadItems();
    const longest = series.items.find(({ versions }) => versions.length > 0)!;
    void launcher.play(watch.services, { kind: 'episode', series: longest });
  });
  await waitForPicture(page);
  // The next episode has to be known before the server starts to refuse files, because the loop
  // reads its id from the cursor.
  await expect.poll(() => page.evaluate(() => !!watch.page.view.episodeCursor?.nextEpisode)).toBe(true);
  // From here on the server has them as "mp4" only.
  await tell(host, 'POST', { place: '.mkv', status: 404 });
  for (let time = 0; time < 3; time++) {
    // Read before playNext, as the cursor moves on with the episode.
    const next = await page.evaluate(() => watch.page.view.episodeCursor!.nextEpisode!.id);
    await page.evaluate(() => void watch.page.parts.episodes.playNext());
    await expect.poll(() => page.evaluate(() => watch.page.view.episode?.id)).toBe(next);
    await playsWithoutError(page);
    // The .mkv addresses answer 404 by now, so an .mp4 address means that the player found the
    // other container by itself.
    expect(await page.evaluate(() => watch.page.address)).toContain('.mp4');
  }
  await tell(host, 'DELETE');
});

test('a film of another playlist goes on as the same film after a crash', async ({ page, host }) => {
  await signInToWatch(page, host, 'both', { viewer: 'single' });
  await page.evaluate(async () => {
    const { playlists, playlistSwitcher, launcher, films } = watch.services;
    const home = playlists.activePlaylist!.id;
    await watch.addPlaylist('Holiday', 'demo');
    const playlistId = playlists.activePlaylist!.id;
    // Going back to the first playlist leaves the film in one that is not active. With the same
    // number in both, a player that looked in the active playlist would open the wrong film.
    await playlistSwitcher.switchPlaylist(home, { force: true });
    await films.loadItems();
    // Both playlists have a film of this number.
    const { id, name: title } = films.items[0]!;
    const known = { kind: 'movie', title, tmdbId: null, posterUrl: null, backdropUrl: null } as const;
    const request = launcher.requestForVersion({ id: `${id}`, playlistId }, known)!;
    void launcher.play(watch.services, request);
  });
  await waitForPicture(page);
  await playsWithoutError(page);
  // Kept for the comparison after the crash: an unchanged address means the same playlist as well
  // as the same number.
  const address = await page.evaluate(() => watch.page.address);
  expect(address).toContain('/demo/demo/');
  await host.crashPlayers();
  await playsWithoutError(page);
  expect(await page.evaluate(() => watch.page.address)).toBe(address);
});

test('a film that is started from a page above another one has the connection and the screen', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'above', { viewer: 'single' });
  await page.evaluate(async () => {
    const { launcher, films } = watch.services;
    await films.loadItems();
    void launcher.play(watch.services, { kind: 'film', film: films.items[0]! });
  });
  await waitForPicture(page);
  await page.evaluate(() => {
    const { id, name: title } = watch.services.films.items[1]!;
    void watch.services.titleLinks.open('title', { kind: 'movie', id, title } as never);
  });
  // Opening the page of another title pauses the film beneath it, which still exists at this
  // point.
  await expect.poll(() => propertyOf(page, 'pause')).toBe('yes');
  await page.screenshot({ path: test.info().outputPath('above.png') });
  const first = await page.evaluate(() => watch.page.address);
  await page
    .getByRole('button', { name: /^(Watch|Play|Resume)/ })
    .first()
    .tap();
  // Playback is checked after the address has changed, since the first film would also satisfy a
  // check for a position past 1.
  await expect.poll(() => page.evaluate(() => watch.page.address)).not.toBe(first);
  await playsWithoutError(page);
  expect(await page.evaluate(() => document.fullscreenElement !== null)).toBe(true);
});
