/*
 * Starts a series, moves on to its second episode, leaves at a known position and resumes from the
 * stored progress. The same address must then play again, from no earlier than that position. The
 * page's state is read from the global watch, the player's own through propertyOf.
 */
import { propertyOf, signInToWatch } from '../player/film_page.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

const POSITION_SECONDS = 40;

test.beforeAll(() => buildPage('e2e/support/watch_page'));

test('resumes in the real player the episode that the viewer had moved on to', async ({ page, host }) => {
  // Yields a number only once the video is ready, so polling for an episode also waits for its
  // picture.
  const playing = () =>
    page.evaluate(() => watch.page?.view.isVideoReady && watch.page.view.episode?.episodeNum);
  const position = async () => Number(await propertyOf(page, 'time-pos'));
  await signInToWatch(page, host, 'launcher');
  await page.evaluate(async () => {
    const { services } = watch;
    await services.series.loadItems({ force: true });
    void services.launcher.play(services, { kind: 'episode', series: services.series.items[0]! });
  });
  await expect.poll(playing).toBe(1);
  await expect(async () => {
    // playNext() is repeated until it takes effect, but only while episode 1 plays; another call
    // after that could skip episode 2.
    if ((await playing()) === 1) await page.evaluate(() => watch.page.parts.episodes.playNext());
    expect(await playing()).toBe(2);
  }).toPass();
  const address = await propertyOf(page, 'path');
  await page.evaluate((seconds) => watch.page.engine.seek(seconds), POSITION_SECONDS);
  // The extra half second shows that the video runs on after the seek.
  await expect.poll(position).toBeGreaterThan(POSITION_SECONDS + 0.5);
  const players = await page.evaluate(() => {
    watch.page.exitPlayer();
    return watch.players.length;
  });

  const newest = () => page.evaluate(() => watch.services.watchProgress.continueWatchingItems[0]);
  await expect.poll(newest).toMatchObject({ seasonNumber: 1, episodeNumber: 2 });
  await expect(async () => {
    await page.evaluate(() => {
      const { services } = watch;
      void services.launcher.play(services, { kind: 'resume', entry: services.watchProgress.items[0]! });
    });
    // Only a higher count proves that a new player was made and that watch.page is not still the
    // old one.
    expect(await page.evaluate(() => watch.players.length)).toBeGreaterThan(players);
  }).toPass();
  await expect.poll(playing).toBe(2);
  expect(await propertyOf(page, 'path')).toBe(address);
  expect(await page.evaluate(() => watch.page.vodLaunch?.startPositionMs)).toBeGreaterThanOrEqual(
    POSITION_SECONDS * 1000,
  );
});
