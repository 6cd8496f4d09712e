/*
 * Plays live channels with the real player and checks how it copes when the provider, the line or
 * another device gets in the way. A test page exposes the application as `watch`; the tests call
 * its services from there and read the outcome from the player, the screen or the requests that
 * the backend received. Through `tell` the host gets rules that make chosen provider requests fail
 * or hang, and a `DELETE` lifts them again. Each test signs in first and sets up its trouble
 * before the step that should meet it. Playback counts as proven when the position moves on, not
 * when a player merely exists.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { conditionMs } from '../../scripts/patience.mjs';
import { buildPage } from '../support/build_page.ts';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/new_device.ts';

const PASSWORD = 'correct horse';
/**
 * The path is added to `/weather`: an empty one sets or lifts rules, while `/accounts` and `/now`
 * create a user and act at once. Without a body the key is left out of the request altogether.
 */
const tell = (host: HostProcess, method: string, path: string, body?: object) =>
  fetch(`${host.services}/weather${path}`, { method, ...(body && { body: JSON.stringify(body) }) });

test.beforeAll(() => buildPage('e2e/support/watch_page'));

/** Signs in as a new user whose playlist uses this account of the demo provider. */
async function signIn(page: Page, host: HostProcess, viewer: string) {
  // The account must exist before the page signs in with it, and `watch` appears only when the
  // page's scripts have run, hence the wait before its first use.
  const email = `${viewer}@example.org`;
  await tell(host, 'POST', '/accounts', { email, password: PASSWORD });
  await page.goto(host.address);
  await page.goto(`${host.origin}/watch_page/index.html`);
  await page.waitForFunction(() => 'watch' in globalThis);
  await page.evaluate((given) => watch.signIn(...given), [email, PASSWORD, viewer] as const);
}
/** Reads the value from libmpv. */
const ask = (page: Page, property: string) =>
  page.evaluate(
    (name) =>
      watch.players
        .at(-1)
        ?.get(name)
        .catch(() => null),
    property,
  );
/**
 * A failed read comes back as null and turns into 0, and a missing player gives NaN. Neither is
 * greater than 0, so polling goes on instead of passing or throwing.
 */
const position = async (page: Page) => Number(await ask(page, 'time-pos'));
async function expectPlaying(page: Page) {
  // Being past 0 could also be a picture that stands still. The position must therefore get more
  // than a second beyond the one just read: from 3.2 it has to pass 4.2.
  await expect.poll(() => position(page)).toBeGreaterThan(0);
  const before = await position(page);
  await expect.poll(() => position(page)).toBeGreaterThan(before + 1);
}
/** Opens one of the channels and returns its name. */
const tune = (page: Page, at: number) =>
  page.evaluate((index) => {
    const channel = watch.services.liveTv.channels[index]!;
    // Not waited for, so that the name comes back at once and the tests can watch the opening,
    // including one that fails.
    void watch.services.liveTuner.playLiveChannel(channel);
    return channel.name;
  }, at);

test('a channel whose provider is busy is explained, reported and comes back; the next one plays with sound', async ({
  page,
  host,
  backend,
}) => {
  await signIn(page, host, 'demo');
  await tune(page, 0);
  await expectPlaying(page);
  // The cut should hit a channel that has been running for a while, not one that is still opening.
  await page.waitForTimeout(20_000);
  // The refusal has to stand before the running streams are stopped; the other way round the
  // player could reconnect in the gap.
  await tell(host, 'POST', '', { place: '/live/', status: 503 });
  await tell(host, 'POST', '/now', ['stopStreams']);
  // What has played gets 20 s to come back.
  await expect(page.getByText('too many viewers right now')).toBeVisible({ timeout: 20_000 + conditionMs });
  await expect(page.getByRole('button', { name: 'Next channel' })).toBeVisible();
  await page.screenshot({ path: test.info().outputPath('busy.png') });
  const bodies = (path: string) =>
    backend.requests.filter(({ call }) => call === `POST /api${path}`).map(({ body }) => JSON.parse(body));
  const playlistId = await page.evaluate(() => watch.services.playlists.activePlaylist!.id);
  // The report may follow the message on screen, hence the polling. Its code is the error type of
  // the stream report below with `live_` put in front.
  await expect
    .poll(() => bodies(`/playlists/${playlistId}/client-health`).at(-1))
    .toMatchObject({ ok: false, stage: 'playback', errorCode: 'live_live_cut_providerBusy_503' });
  // Comparing the whole array also fails on a second report, so repeated attempts to reconnect
  // must not each send one.
  expect(bodies('/player/report-stream-error')).toEqual([
    { streamId: expect.any(Number), errorType: 'live_cut_providerBusy_503' },
  ]);

  // With the rule gone the channel has to return by itself: nothing is tapped between here and the
  // check that it plays.
  await tell(host, 'DELETE', '');
  await expect(page.getByText('too many viewers right now')).toHaveCount(0);
  await expectPlaying(page);
  await page.evaluate(() => watch.page.parts.channels.switchChannel(watch.services.liveTv.channels[1]!));
  await expectPlaying(page);
  // An unmuted player may still have no sound. A sample rate is there only once audio has been
  // decoded.
  expect(await ask(page, 'mute')).toBe('no');
  expect(await ask(page, 'audio-params/samplerate')).toBeTruthy();
  await page.screenshot({ path: test.info().outputPath('next.png') });
});

test('a channel plays in SD when its FHD sends nothing and its HD is gone, also when the viewer comes back', async ({
  page,
  host,
}) => {
  await signIn(page, host, 'demo');
  // Looks for a channel with exactly three versions besides its backups, since the test needs one
  // to hang, one to be missing and one to play. If there is none, the index is -1 and the
  // evaluation throws here.
  const [at, streamIds] = await page.evaluate(() => {
    const { channels } = watch.services.liveTv;
    const index = channels.findIndex(({ versions }) => versions.filter((one) => !one.isBackup).length === 3);
    return [index, channels[index]!.versions.map(({ streamId }) => streamId)] as const;
  });
  const [silent, dead, good] = streamIds;
  // The two failures differ: the first version accepts the request and sends nothing, so the
  // player has to give up waiting, while the second is refused at once with 404.
  await tell(host, 'POST', '', { place: `/live/demo/demo/${silent}.`, silent: true });
  await tell(host, 'POST', '', { place: `/${dead}`, status: 404 });
  await tune(page, at);
  await expectPlaying(page);
  // The dot ends the number; without it, stream 12 would also be found in the address of stream
  // 123.
  expect(await ask(page, 'path')).toContain(`/${good}.`);
  await page.screenshot({ path: test.info().outputPath('good.png') });

  await page.evaluate(() => watch.page.exitPlayer());
  // A new search among the versions would end at the first one now.
  await tell(host, 'DELETE', '');
  // All versions work again at this point, so landing on the third one shows that the earlier
  // result was remembered.
  await tune(page, at);
  await expectPlaying(page);
  expect(await ask(page, 'path')).toContain(`/${good}.`);
});

test('a channel plays before its provider has sent the list, and has neighbours and other qualities afterwards', async ({
  page,
  host,
}) => {
  // The id belongs to a channel with several versions, because the last step needs another quality
  // to change to. It is read while the first playlist still has its channels.
  await signIn(page, host, 'demo');
  const streamId = await page.evaluate(
    () => watch.services.liveTv.channels.find(({ versions }) => versions.length > 1)!.versions[0]!.streamId,
  );
  // The list must be held back before the new playlist is added, or its channels could be there
  // before the player opens.
  await tell(host, 'POST', '', { place: 'action=get_live_streams', silent: true });
  await page.evaluate(async (id) => {
    await watch.addPlaylist('Holiday', 'single');
    watch.openByNumber(id, 'The match');
  }, streamId);
  await expectPlaying(page);
  const seen = () =>
    page.evaluate(() => {
      const { title, channel, zapChannels } = watch.page.view;
      const isRecent = watch.services.liveTv
        .recentChannels()
        .some(({ streamId: id }) => id === channel?.streamId);
      return { title, isRecent, neighbours: zapChannels.length, versions: channel!.versions.length };
    });
  // Without the list the view has just the given title and one entry to zap through, and the
  // channel is not yet among the recent ones.
  expect(await seen()).toEqual({ title: 'The match', isRecent: false, neighbours: 1, versions: 0 });
  // The page's title serves as a mark that can be read later from outside. Any buffering event
  // from now on sets it, so an unchanged title means that the arriving list did not disturb the
  // stream.
  await page.evaluate(() => {
    watch.page.engine.buffering.listen(() => {
      document.title = 'opened again';
    });
  });
  await tell(host, 'DELETE', '');
  // The first request for the list is still hanging, so another is forced, after the rule that
  // would have held it as well is lifted.
  await page.evaluate(() => void watch.services.liveTv.loadChannels({ force: true }));
  await expect.poll(async () => (await seen()).neighbours).toBeGreaterThan(1);
  // The channel's own name replaces the title it was opened with, and it now counts as recently
  // watched.
  await expect.poll(seen).toMatchObject({ title: expect.not.stringContaining('match'), isRecent: true });
  await expectPlaying(page);
  expect(await page.title()).not.toBe('opened again');

  // The player runs the first version and the last one is chosen, so the stream id has to change.
  await page.evaluate(() =>
    watch.page.parts.channels.chooseQuality(watch.page.view.channel!.versions.at(-1)!),
  );
  await expect.poll(() => page.evaluate(() => watch.page.view.liveStreamId)).not.toBe(streamId);
  await expectPlaying(page);
});

/**
 * The addresses begin with a slash and have no host, so the player requests each level from the
 * test's own server, which can then slow down one of them.
 */
const LEVELS = `#EXTM3U
#EXT-X-STREAM-INF:BANDWIDTH=900000
/live/demo/demo/1.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=600000
/live/demo/demo/2.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=300000
/live/demo/demo/3.m3u8
`;

test('a channel in three levels plays the second after one step, if the line carries no more, and waits no more', async ({
  page,
  host,
}) => {
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  let piecesOfFirst = 0;
  // Answers the list of levels itself and passes everything else on from the provider. A piece is
  // fetched completely before it is sent, so the delay below falls on the whole of it.
  const server = createServer(async ({ url = '' }, response) => {
    if (url === '/channel.m3u8') {
      // Opening the channel anew starts the count again, so that each opening gets its quick
      // pieces.
      piecesOfFirst = 0;
      return response.end(LEVELS);
    }
    const piece = Buffer.from(await (await fetch(new URL(url, provider))).arrayBuffer());
    // Four seconds of the first level take ten, but for those with which the player finds out what there is.
    const isLate = url.startsWith('/hls/demo/demo/1/') && ++piecesOfFirst > 3;
    setTimeout(() => response.end(piece), isLate ? 10_000 : 0);
  });
  // Port 0 lets the system pick a free one, which is known only after `listening`; the address is
  // therefore built afterwards.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/channel.m3u8`;
  await signIn(page, host, 'demo');
  // Whatever channel is tuned from here on gets this address, so `tune` goes its usual way and
  // ends at the slow server.
  await page.evaluate((given) => {
    watch.services.streamAddresses.resolveLiveStreamUrl = async () => given;
  }, address);
  await tune(page, 0);
  // The start in the first level has to be seen. Otherwise a player that began with the second
  // would pass without having stepped down.
  await expect.poll(() => ask(page, 'height')).toBe('1080');
  // The player first shows what it has of the first level, and waits for a late piece.
  await expect.poll(() => ask(page, 'height'), { timeout: 30_000 + conditionMs }).toBe('720');
  await expectPlaying(page);
  // Listens only after the change of level, because a wait before it is expected. From here on,
  // none may occur for fifteen seconds.
  await page.evaluate(() => {
    watch.page.engine.buffering.listen(() => {
      document.title = 'waited';
    });
  });
  await page.waitForTimeout(15_000);
  expect(await page.title()).not.toBe('waited');
  // The second level needs less than this.
  expect(Number(await ask(page, 'hls-bitrate'))).toBeGreaterThan(600_000);
  server.close();
});

test('who watches elsewhere already is asked; the channel goes on, or the player closes', async ({
  page,
  host,
}) => {
  await signIn(page, host, 'single');
  const token = await page.evaluate(() => watch.services.session.currentAccessToken());
  const playlistId = await page.evaluate(() => watch.services.playlists.activePlaylist!.id);
  // Reports a second device of the same user to the backend: the token is the page's own, but the
  // device id differs. The device's name is what the question shows, and the test looks for it.
  const watchElsewhere = () =>
    fetch(`${host.services}/api/player/stream-sentrel`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${token}`,
        'Content-Type': 'application/json',
        'X-Device-Id': 'other',
        'X-Device-Name': 'Living room',
      },
      body: JSON.stringify({ playlistId, streamType: 'live', streamName: 'News', streamId: 1 }),
    });
  const question = page.getByText('Living room');
  /** The player waits only two seconds for the backend, which a busy machine can miss. */
  const tuneUntilAsked = (at: number) =>
    expect(async () => {
      // On the first attempt there may be no player yet, hence the `?.`. Later attempts close the
      // one that opened without a question before they try again.
      await page.evaluate(() => watch.page?.exitPlayer());
      await watchElsewhere(); // a device that says nothing for a while is forgotten
      await tune(page, at);
      await expect(question).toBeVisible({ timeout: 12_000 });
    }).toPass();
  await tuneUntilAsked(0);
  // The channel already runs while the question is still open; the answer decides whether it goes
  // on.
  await expectPlaying(page);
  await page.screenshot({ path: test.info().outputPath('conflict.png') });
  await page.getByRole('button', { name: 'Watch anyway' }).tap();
  await expect(question).toHaveCount(0);
  await expectPlaying(page);
  await page.goBack();
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);

  // Another channel is used for the second answer. Cancel has to end playback and lead back to the
  // home page.
  await tuneUntilAsked(1);
  await page.getByRole('button', { name: 'Cancel' }).tap();
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);
  await expect(page.getByText('Home', { exact: true })).toBeVisible();
});

test('a programme that has run already plays until the viewer goes live', async ({ page, host }) => {
  await signIn(page, host, 'demo');
  const title = await page.evaluate(async () => {
    const { liveTv, liveTuner } = watch.services;
    // Not every channel has something to replay, so the first thirty are searched until one does.
    // If none has, null comes back and the check of the title fails before the player is examined.
    for (const channel of liveTv.channels.slice(0, 30)) {
      const [replay] = (await liveTv.buildCatchupList(channel.streamId))!;
      if (!replay) continue;
      void liveTuner.playLiveChannel(channel, { replay });
      return replay.title;
    }
    return null;
  });
  expect(title).toBeTruthy();
  await expectPlaying(page);
  expect(await ask(page, 'path')).toContain('/timeshift/');
  const pause = () => page.evaluate(() => watch.page.parts.liveEdge.togglePlayPause());
  await pause();
  await expect.poll(() => ask(page, 'pause')).toBe('yes');
  // The position is taken while paused, so a greater one afterwards means that playback went on.
  // The path is checked again because resuming must stay in the replay and not jump to the live
  // stream.
  const paused = await position(page);
  await pause();
  await expect.poll(() => position(page)).toBeGreaterThan(paused);
  expect(await ask(page, 'path')).toContain('/timeshift/');
  await page.evaluate(() => watch.page.goLive());
  await expect.poll(() => ask(page, 'path')).toContain('/live/');
  await expectPlaying(page);
});
