import { tap } from '../support/by_touch.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

test.use({ demo: null });

test('a new playlist gets its channels from a strict and slow server, and plays them in the format that it has', async ({
  page,
  app,
}) => {
  await app.weather.on('player_api', { mostIn10s: 80 });
  for (const list of ['get_live_streams', 'get_vod_streams', 'get_series&'])
    await app.weather.on(list, { lateMs: 15_000 });
  await app.weather.on('.m3u8', { status: 404 });
  const id = await app.addPlaylist({
    name: 'Strict',
    type: 'XTREAM',
    url: app.demoAddress,
    username: 'demo',
    password: 'demo',
  });
  await app.call(`PUT /playlists/${id}/live-format`, { liveUrlFormat: 'm3u8' });
  await app.open('TV');
  await tap(page, 'FR SPORTS');
  const channel = page.getByRole('button', { name: /Belragard Sport 1/ });
  // The list comes in real time.
  await expect(channel).toBeVisible({ timeout: 90_000 });
  await expect(channel).toContainText(/Football/);
  await channel.tap();
  await expectMovingPicture(page);
  const format = async () => (await app.call(`GET /playlists/${id}`)).data.liveUrlFormat;
  await expect.poll(format).toBe('ts');
});
