import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

// This account may watch on one device at a time.
test.use({ demo: { viewer: 'single' } });

test('a window that is closed during a film leaves its place, and the account free for another device', async ({
  page,
  app,
}) => {
  const { demoAddress, playlistId } = app;
  const films = `${demoAddress}/player_api.php?username=single&password=single&action=get_vod_streams`;
  const [{ stream_id: id, name }] = await (await fetch(films)).json();
  const film = { streamId: Number(id), mediaType: 'movie', title: name, playlistId };
  await app.call('PUT /watch-progress', { ...film, positionMs: 60_000, durationMs: 600_000 });
  const savedMs = async () => (await app.call('GET /watch-progress')).data.items[0].position_ms;
  const isInUse = async () => {
    const stream = { playlistId, streamType: 'movie', streamName: name };
    const device = { 'X-Device-Id': 'tv', 'X-Device-Name': 'Television' };
    return (await app.call('POST /player/stream-sentrel', stream, device)).data.conflict;
  };
  await app.open();
  await page.getByRole('region', { name: 'Continue watching' }).getByRole('button').first().click();
  await expectMovingPicture(page);
  const position = page.getByRole('slider');
  const shownMs = async () => 1000 * Number(await position.getAttribute('aria-valuenow'));
  await expect.poll(shownMs).toBeGreaterThan(62_000);
  expect(await isInUse()).toBe(true);

  const before = await shownMs();
  // The browser gives a page that is busy no time for its last words.
  await page.evaluate(() => new Promise((idle) => void requestIdleCallback(idle)));
  await page.close({ runBeforeUnload: true });
  // The position is shown in whole seconds.
  await expect.poll(savedMs).toBeGreaterThan(before - 1000);
  await expect.poll(isInUse).toBe(false);
});
