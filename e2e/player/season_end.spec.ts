/*
 * Plays the last episode of a first season to its end and checks what follows, which depends on
 * how it was started. From the page of the series the player stops at a panel and waits for a tap;
 * from a "Continue watching" entry it moves into season 2 unasked. One helper does both starts and
 * leaves the episode a second before its end, so that the tests have just the outcome to check.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { signInToWatch, waitForPicture } from './film_page.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.use({ viewport: { width: 844, height: 390 } });

/** Plays the last episode of the first season, as the page of the series does or as "Continue watching". */
async function playFinale(page: Page, from: 'page' | 'card') {
  await page.evaluate(async (start) => {
    const { services } = watch;
    const { series, launcher, watchProgress, playlists } = services;
    await series.loadItems();
    for (const entry of series.items) {
      const detail = await series.load(entry.id);
      // Passes over entries without details, without episodes or without a second season, since
      // the tests need a season to go on to.
      if (!detail || !('episodesBySeason' in detail) || !detail.episodesBySeason.get(2)) continue;
      const episode = detail.episodesBySeason.get(1)!.at(-1)!;
      const { season: seasonNumber, episodeNum: episodeNumber } = episode;
      if (start === 'page')
        return void launcher.play(services, { kind: 'episode', series: entry, detail, episode });
      // A saved position of 1 minute in 40 makes the episode an unfinished one. It is stored first
      // because playWatchItem takes its entry from the watch list.
      await watchProgress.saveProgress(
        {
          item: { playlistId: playlists.activePlaylist!.id, id: episode.id },
          mediaType: 'episode',
          title: entry.name,
          seriesId: entry.id,
          seasonNumber,
          episodeNumber,
          positionMs: 60_000,
          durationMs: 2_400_000,
        },
        watchProgress.viewer,
      );
      return void launcher.playWatchItem(services, watchProgress.items[0]!);
    }
  }, from);
  await waitForPicture(page);
  // The lists of the other seasons arrive while the episode plays.
  await page.evaluate(() => watch.page.parts.episodes.waitForLists());
  // The last second is left to play, so the episode ends by itself as it would for a viewer.
  await page.evaluate(() => {
    const { engine } = watch.page;
    engine.seek(engine.state.durationSeconds - 1);
  });
}

test('a season that was started from its page ends with a word, and the next one follows on request', async ({
  page,
  host,
}) => {
  await signInToWatch(page, host, 'finisher');
  await playFinale(page, 'page');
  await expect(page.getByText('You finished season 1')).toBeVisible();
  await page.screenshot({ animations: 'disabled', path: test.info().outputPath('panel.png') });
  await page.getByRole('button', { name: 'Season 2' }).tap();
  await expect
    .poll(() => page.evaluate(() => watch.page.view.episode))
    .toMatchObject({ season: 2, episodeNum: 1 });
});

test('"Continue watching" goes on into the next season by itself', async ({ page, host }) => {
  await signInToWatch(page, host, 'marathoner');
  await playFinale(page, 'card');
  await expect.poll(() => page.evaluate(() => watch.page.view.episode?.season)).toBe(2);
});
