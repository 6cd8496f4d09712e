/*
 * Runs a host with --log through three kinds of playlist and several failures, and collects what
 * it prints. Each step waits for its own line, so the log holds everything by the end. Only then
 * are the user name, the password and the MAC address looked for, none of which may appear.
 */
import { demoPlaylist } from '#local-services/testing.ts';
import { expect, test } from '../support/signed_in.ts';

// The failures below are deliberate, so any line with at least one character counts as an expected
// error.
test.use({ demo: null, hostOptions: { args: ['--log'], expectedError: /./ } });

test('the log tells what the page and the players do and what goes wrong, and no login', async ({
  page,
  host,
  app,
}) => {
  const [username, password, mac] = ['anna-7', 's3cret-9', '00:1A:79:AB:CD:EF'];
  // Distinctive values, so that finding one in the log cannot be a coincidence.
  await app.control('PATCH', '/viewers/demo', { username, password, mac });
  const url = app.demoAddress;
  // The M3U list carries the login in its stream addresses, one more way for it to reach the log.
  const short = [1, 2].map((id) => `#EXTINF:-1,Short News ${id}\n${url}/${username}/${password}/${id}\n`);
  await app.weather.on('get.php', { body: `#EXTM3U\n${short.join('')}` });
  const playlists = [
    { ...demoPlaylist(url, { name: 'Xtream' }), username, password },
    { ...demoPlaylist(url, { name: 'Portal', type: 'MAC_PORTAL' }), macAddress: mac },
    { name: 'List', type: 'M3U', url: `${url}/get.php?username=${username}&password=${password}` },
  ];
  // A line may come by either way, so both are searched.
  const lines = () => [...host.printed, ...host.expectedErrors];
  // "AR News" is a category.
  const channel = page
    .locator('[data-tab=liveTv]')
    .getByRole('button', { name: /News \w/ })
    .first();
  for (const [at, playlist] of playlists.entries()) {
    await app.addPlaylist(playlist);
    await app.open('TV');
    await expect(page.getByRole('banner').getByText(playlist.name)).toBeVisible();
    await channel.tap();
    // One line per started player adds up: 1 after the first playlist, 3 after the last.
    await expect.poll(() => lines().filter((line) => line.includes('[Player] TTFF'))).toHaveLength(at + 1);
  }

  const said = (text: RegExp) => expect.poll(lines).toContainEqual(expect.stringMatching(text));
  await host.crashPlayers();
  await said(/\[Players\] ended with SIGKILL/);
  await page.evaluate((address) => {
    // Thrown from a timer, the error is uncaught in the page; thrown directly, it would only
    // reject this evaluate.
    setTimeout(() => {
      throw new Error(`broken at ${address}`);
    });
  }, `${url}/${username}/${password}/1.m3u8`);
  await said(/\[Page\] Error: broken at http/);
  // The path begins with the user name, so the refused address itself holds what must not be
  // printed.
  await app.weather.on(`/${username}/`, { status: 403 });
  await app.open('TV');
  await channel.tap();
  await said(/\[libmpv \w+\] .*403/);
  for (const secret of [username, password, mac]) expect(lines().join('\n')).not.toContain(secret);
});
