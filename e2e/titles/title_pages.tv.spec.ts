/*
 * Walks through the pages of films and series on a television by remote keys, with the focus as
 * the main evidence of what happened. The first two tests use the demo provider, the last a small
 * server of its own with two versions of one series. Pages are opened by links, and moveTo covers
 * distances that depend on the layout, while fixed key sequences rely on where the focus was just
 * before.
 */
import type { Locator, Page } from '@playwright/test';
import { serveSmallProvider } from '#app/testing/small_provider_server.ts';
import { film } from '#local-services/world.ts';
import { conditionMs } from '../../scripts/patience.mjs';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

const focused = (page: Page) => page.locator(':focus');

/** Presses a key until the focus is on or inside the target. */
const moveTo = (page: Page, key: string, target: Locator) =>
  expect(async () => {
    const reached = target.and(page.locator(':focus-within'));
    // Looking before pressing keeps a target that already holds the focus from being left again.
    if ((await reached.count()) === 0) await page.keyboard.press(key);
    await expect(reached).toHaveCount(1, { timeout: 100 });
  }).toPass({ intervals: [0] });

test('a film recovers from failing servers, shows its whole synopsis and gives way to a film of its saga', async ({
  page,
  host,
  app,
}) => {
  test.slow();
  await app.open();
  await app.weather.on('action=get_vod_info', { status: 500 });
  await app.weather.on('/player/vod/movie/', { status: 500 });
  await host.openLink(`korvello://share?tmdb=${film(0).tmdbId}&type=movie`);
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect(retry).toBeVisible();
  await expect(focused(page)).toHaveText('Watch');
  await app.weather.clear();
  // Every synopsis of the demo overflows lines this short.
  const narrow = await page.addStyleTag({ content: 'header p { max-width: 200px }' });
  // The focus is on Watch although the retry button is visible, so one step up reaches it.
  await app.press('ArrowUp', 'Enter');
  await expect(retry).toHaveCount(0);
  await expect(focused(page)).toHaveText('Watch');

  const cast = page.getByRole('region', { name: 'Cast' });
  await expect(cast).toBeVisible();
  // Finds the synopsis without knowing its text: the pattern needs a button whose name has at
  // least 60 characters in a row.
  await moveTo(page, 'ArrowUp', page.getByRole('button', { name: /.{60}/ }));
  const synopsis = (await focused(page).textContent())!;
  await app.press('Enter');
  await expect(page.getByText('Synopsis', { exact: true })).toBeVisible();
  await app.press('Escape');
  await expect(cast).toBeVisible();
  await expect(focused(page)).toHaveText(synopsis);
  await narrow.evaluate((style: Element) => style.remove());

  const related = page.getByRole('region', { name: 'More like this' });
  await moveTo(page, 'ArrowDown', related);
  await moveTo(page, 'ArrowUp', cast);
  const sequel = film(1).names.en;
  // Only ArrowDown is pressed, so the way back down from the cast has to end on the sequel without
  // a step to the side.
  await moveTo(page, 'ArrowDown', related.getByRole('button', { name: sequel }));
  await app.press('Enter');
  await expect(page.getByRole('heading', { level: 1, name: sequel })).toBeInViewport({ ratio: 1 });
  await expect(focused(page)).toHaveText('Watch');
  await app.press('Escape');
  // A single Escape leaves no film page behind, which shows that the sequel took the place of the
  // first film instead of lying on top of it.
  await expect(page.getByText('Film · In your playlist')).toHaveCount(0);
});

test('the whole text of an episode, and of its series, is read from the list of episodes', async ({
  page,
  host,
  app,
}) => {
  const list = `${app.demoAddress}/player_api.php?username=demo&password=demo&action=get_series`;
  const [{ series_id: id }] = (await (await fetch(list)).json()) as [{ series_id: number }];
  await app.open();
  await host.openLink(`korvello://content/series/${id}`);
  await expect(focused(page)).toHaveText(/S1 E1/);
  // One step right enters the list at the first episode, and four steps down lead from 1 to 5,
  // which the pattern below confirms.
  await app.press('ArrowRight', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowDown');
  const episode = (await focused(page).textContent())!;
  expect(episode).toMatch(/^5/);
  await expect(page.getByRole('listitem').filter({ hasText: 'Synopsis' })).toBeVisible();
  await app.press('ArrowRight');
  await expect(page.getByRole('heading', { level: 1 }).last()).toBeInViewport();
  // The focus is now on a text rather than a button label, hence the minimum length. Going down
  // until the focused text differs reaches the next one.
  const first = (await focused(page).textContent())!;
  expect(first.length).toBeGreaterThan(60);
  await expect(async () => {
    await app.press('ArrowDown');
    expect(await focused(page).textContent()).not.toBe(first);
  }).toPass();
  await app.press('Escape');
  await expect(focused(page)).toHaveText(episode);
});

test.describe('with short titles', () => {
  test.use({ demo: null });

  test('resume links play a film, and an episode of the second version up to the next one', async ({
    page,
    host,
    app,
  }) => {
    test.slow();
    // Both series share a TMDB id and so count as versions of one title, but only the second has a
    // season 3.
    const { provider, close } = await serveSmallProvider({
      films: [{ id: 1, name: 'Arena (1998)' }],
      series: [
        { id: 10, name: 'Coast 4K', tmdb: 900_003, seasons: [1, 2] },
        { id: 20, name: 'Coast HD', tmdb: 900_003, seasons: [1, 2, 3] },
      ],
      videoUrl: `${app.demoAddress}/clips/sd/100.mkv`,
    });
    try {
      const playlistId = await app.addPlaylist(provider.playlist);
      const save = (entry: object) =>
        app.call('PUT /watch-progress', { ...entry, playlistId, durationMs: 100_000 });
      await save({ mediaType: 'movie', streamId: 1, title: 'Arena', positionMs: 31_000 });
      // The entry names series 10, while stream 2031 is season 3, episode 1 of series 20. Resuming
      // through series 10 therefore has to find the episode in the other version.
      const episode = { streamId: 2031, seriesId: 10, seasonNumber: 3, episodeNumber: 1 };
      await save({ ...episode, mediaType: 'episode', title: 'Coast', tmdbId: 900_003, positionMs: 91_000 });
      // Escape is pressed only while a canvas exists, because one more would also close the page
      // under the player. If the first press does not end the player, the next try repeats it.
      const leavePlayer = () =>
        expect(async () => {
          if ((await page.locator('canvas').count()) > 0) await app.press('Escape');
          await expect(page.locator('canvas')).toHaveCount(0, { timeout: 10_000 });
        }).toPass();

      await app.open();
      await host.openLink('korvello://content/movie/1?resume=1');
      await expectMovingPicture(page);
      await leavePlayer();
      // The saved 31 seconds appear as 1 min.
      await expect(focused(page)).toHaveText('Resume at 1 min');
      await app.press('Escape');

      await host.openLink('korvello://content/series/10?resume=1');
      // The episode before it has nine seconds left.
      const next = page.getByText('S3 E2 - Part 2').first();
      // Playback resumes at 91 of 100 seconds, so the next episode is due after 9000 ms, plus the
      // usual patience for a condition.
      await expect(next).toBeAttached({ timeout: 9000 + conditionMs });
      // The title alone could appear before anything plays, so the request for the second
      // episode's file is checked too.
      await expect.poll(() => provider.streamRequests).toContain('2032.mkv');
      await leavePlayer();
      await expect(focused(page)).toHaveText(/ S3 E2/);

      await app.press('ArrowRight');
      const season = page.getByRole('button', { name: /^Season 3/ });
      // Going up may land on any season, so the row is entered first and then followed to the
      // right.
      await moveTo(page, 'ArrowUp', page.getByRole('button', { name: /^Season/ }));
      await moveTo(page, 'ArrowRight', season);
      await app.press('Enter');
      // Part 1 ran to its end before Part 2 began, and so it is marked as watched.
      await expect(page.getByRole('button', { name: /Part 1 Watched/ })).toBeVisible();
      await expect(season).toBeFocused();
      await app.press('ArrowDown');
      await expect(focused(page)).toContainText('Part 2');
    } finally {
      // Stops the small server even when a step above fails.
      close();
    }
  });
});
