/*
 * Covers two things the home keeps between visits: the feed, which must survive a host restart
 * with a silent backend, and the progress of a film. The second test writes the progress through
 * the app's interface, then resumes the film from its card and finally removes the card.
 */
import { film } from '#local-services/world.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

test('the stored feed is there after a restart while the backend is silent', async ({ page, app, host }) => {
  const collections = page.getByRole('region', { name: 'Collections' });
  await app.open();
  await expect(collections).toBeAttached();
  // The snapshot must be stored before the restart; otherwise the silent backend would leave
  // nothing to show.
  await expect(async () => {
    const stored = await page.evaluate(() =>
      fetch('/files/cache/explorer_all_snapshot_v1.json').then(({ status }) => status === 200),
    );
    expect(stored).toBe(true);
  }).toPass();

  await host.restart();
  await app.weather.on('/api/', { silent: true });
  await page.goto(host.address);
  await expect(collections).toBeAttached();
});

test('a begun film resumes from the home under the name that all screens use, and can be removed', async ({
  page,
  app,
}) => {
  // The provider lists it in French.
  const { tmdbId, names } = film(0);
  const films = `${app.demoAddress}/player_api.php?username=demo&password=demo&action=get_vod_streams`;
  // The stream id comes from the provider's own list, whose first entry is taken to be film(0).
  const [{ stream_id: id }] = (await (await fetch(films)).json()) as [{ stream_id: string }];
  const entry = {
    streamId: Number(id),
    mediaType: 'movie',
    title: names.fr,
    tmdbId,
    playlistId: app.playlistId,
  };
  // 31 of 600 seconds are watched, which leaves 569, so the card has minutes left to tell.
  await app.call('PUT /watch-progress', { ...entry, positionMs: 31_000, durationMs: 600_000 });
  const rail = page.getByRole('region', { name: 'Continue watching' });
  const card = rail.getByRole('button');
  // A name that a busy machine finds too late shows when the card is drawn again.
  await expect(async () => {
    await app.open();
    await rail.scrollIntoViewIfNeeded();
    await expect(card).toContainText('min left');
    // The stored title is the French one, so the English name proves that the card does not simply
    // repeat the entry.
    await expect(card).toHaveAccessibleName(names.en, { timeout: 10_000 });
  }).toPass();
  await card.click();
  await expectMovingPicture(page);
  await expect(page.getByRole('heading', { level: 1, name: names.en })).toBeAttached();
  await page.goBack();
  // The player's canvas must be gone before the card is clicked again.
  await expect(page.locator('canvas')).toHaveCount(0);

  await card.click({ button: 'right' });
  await page.getByRole('button', { name: 'Remove from the list' }).click();
  // The film was the only entry, so the whole region goes with it.
  await expect(rail).toHaveCount(0);
});
