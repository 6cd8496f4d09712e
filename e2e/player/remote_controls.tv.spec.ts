/*
 * Uses the live TV player as a viewer with a remote would, on accounts created for the tests at
 * the host process. A test signs in, tunes to a channel by its index, and then moves through the
 * button row, the channel strip and the menus by key presses. Results are read from three places:
 * the focused element, the address that the page plays, and properties of the newest player. Since
 * the controls hide on a timer, the tests call them up again before a run of keys, and that leaves
 * the focus at a known place.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

const PASSWORD = 'correct horse';
async function signIn(page: Page, host: HostProcess, name: string) {
  const email = `${name}@example.org`;
  const body = JSON.stringify({ email, password: PASSWORD });
  // The account has to exist before the page can sign in with it.
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body });
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
  await page.evaluate((given) => watch.signIn(...given), [email, PASSWORD, 'demo'] as const);
}
/** The remote, a little slower than a hand. */
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) {
    await page.keyboard.press(key);
    await page.waitForTimeout(80);
  }
};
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
 * Two polls tell a moving picture from a still one: the position must leave 0 and then gain
 * another half second. Without a player the position reads as NaN, and after a failed read as 0;
 * neither passes, so the poll goes on.
 */
async function expectPlaying(page: Page) {
  const position = async () => Number(await ask(page, 'time-pos'));
  await expect.poll(position).toBeGreaterThan(0);
  const before = await position();
  await expect.poll(position).toBeGreaterThan(before + 0.5);
}
/**
 * A string counts as found anywhere in the address, while a pattern can also rule out longer
 * numbers.
 */
const expectAddress = (page: Page, address: RegExp | string) =>
  expect.poll(() => page.evaluate(() => watch.page.address)).toMatch(address);
/** Opens the player on one channel, with the playlist's first channels as its zap list. */
async function tune(page: Page, at: number, count = 12) {
  await page.evaluate(
    ([index, end]) => {
      // The index counts within the shortened list, so it has to be smaller than count.
      const channels = watch.services.liveTv.channels.slice(0, end);
      void watch.services.liveTuner.playLiveChannel(channels[index]!, { channels });
    },
    [at, count] as const,
  );
  await expect(page.getByTestId('controls')).toBeVisible();
}
/** An OK right after the controls have appeared counts as the second of a double press. */
const passDoublePress = (page: Page) => page.waitForTimeout(400);
/**
 * The controls hide after 5 s, which can pass while a test waits for a picture. This
 * shows them for another 5 s.
 */
async function callControls(page: Page) {
  const isHidden = await page.getByTestId('controls').evaluate((element) => element.hasAttribute('inert'));
  // Controls that are still showing are hidden first, so that ArrowDown brings them up anew with
  // their full time. Pressing ArrowDown alone would just move within them.
  await press(page, ...(isHidden ? [] : ['ContextMenu']), 'ArrowDown');
  await expect(page.getByRole('toolbar')).toBeFocused();
  await passDoublePress(page);
}
/** Checks which button in the row is selected. */
const expectKey = (page: Page, name: string) =>
  expect(page.getByRole('toolbar').locator('[data-focused]')).toHaveText(name);

test('zaps by the row and the strip, and plays the chosen quality, the next time too', async ({
  page,
  host,
}) => {
  await signIn(page, host, 'zapper');
  await tune(page, 0);
  await expectKey(page, 'Next channel');
  await passDoublePress(page);
  // Moves from index 0 to index 1, which is why the first channel is later found to the left in
  // the strip.
  await press(page, 'Enter');
  await expect(page.getByRole('heading', { name: 'Belragard One' })).toBeVisible();
  await expectPlaying(page);
  await callControls(page);

  await press(page, 'ArrowUp');
  await expect(page.locator(':focus')).toContainText('Now playing');
  await press(page, 'ArrowRight', 'ArrowRight');
  for (const key of ['ArrowRight', 'ArrowLeft']) {
    for (let repeat = 0; repeat < 6; repeat++) {
      // Repeated downs without an up reach the page as a held key. The focused card must stay on
      // the screen while the strip runs under it, so its middle is measured after each repeat.
      await page.keyboard.down(key);
      const middle = await page.evaluate(() => {
        const { left, right } = document.activeElement!.getBoundingClientRect();
        return (left + right) / 2;
      });
      expect(middle).toBeGreaterThan(0);
      expect(middle).toBeLessThan(1280);
    }
    await page.keyboard.up(key);
  }
  await press(page, 'ArrowLeft', 'ArrowLeft', 'ArrowDown', 'ArrowRight', 'Enter');
  await expect(page.locator(':focus')).toContainText('AUTO');
  await press(page, 'ArrowDown', 'ArrowDown', 'Enter');
  // The word boundary keeps an address such as /3370 from passing as 337.
  await expectAddress(page, /\/337\b/);
  await expectPlaying(page);
  await expect(page.getByRole('toolbar')).toContainText('FHD');
  await callControls(page);

  await press(page, 'ArrowUp', 'ArrowUp');
  await expect(page.locator(':focus')).toHaveText('Back');
  await press(page, 'ArrowDown', 'ArrowLeft', 'Enter');
  await expectAddress(page, /\/1\b/);
  await callControls(page);
  // Coming back from the other channel has to give 337 again without a visit to the quality menu,
  // which shows that the choice was kept.
  await press(page, 'ArrowUp', 'ArrowRight', 'Enter');
  await expectAddress(page, /\/337\b/);
});

/** Asks the demo provider for a channel's archived programmes, newest first. */
async function pastProgrammes(page: Page, channel: number) {
  const settings = await page.evaluate(async () => (await watch.services.platform.device.launch()).settings);
  const query = `username=demo&password=demo&action=get_simple_data_table&stream_id=${channel}`;
  const answer = await fetch(`${settings.KORVELLO_DEMO_ADDRESS}/player_api.php?${query}`);
  const { epg_listings: rows } = (await answer.json()) as { epg_listings: Record<string, string>[] };
  // Titles arrive in base64. The start is rewritten into the form that replay addresses use:
  // "YYYY-MM-DD 20:30:00" is cut to the minute, gets a colon for the space, and ends up as
  // "YYYY-MM-DD:20-30". The timestamps are in seconds, hence the division of Date.now() by 1000,
  // and programmes that have not ended yet are left out.
  return rows
    .map((row) => ({
      title: Buffer.from(row.title!, 'base64').toString(),
      start: row
        .start!.slice(0, 16)
        .replace(' ', ':')
        .replace(/:(\d\d)$/, '-$1'),
      from: Number(row.start_timestamp),
      to: Number(row.stop_timestamp),
    }))
    .filter(({ to }) => to < Date.now() / 1000)
    .sort((one, other) => other.from - one.from);
}

test('replays a programme, pauses in it and goes live', async ({ page, host }) => {
  await signIn(page, host, 'replayer');
  await tune(page, 1);
  await expectPlaying(page);
  await callControls(page);
  await press(page, 'ArrowRight', 'ArrowRight');
  await expectKey(page, 'Replays');
  await press(page, 'Enter');
  await expect(page.locator(':focus')).toHaveText('Back');
  // The provider keeps this channel in FHD, and not in the quality that plays.
  const [, second] = await pastProgrammes(page, 337);
  await expect(page.getByRole('button', { name: second!.title }).first()).toBeVisible();
  // Two steps down from Back lead to the second newest programme, the one that the address is
  // built from.
  await press(page, 'ArrowDown', 'ArrowDown');
  await press(page, 'Enter');
  // The address takes the length in minutes: a programme of 3600 seconds gives 60.
  const replay = `/timeshift/demo/demo/${(second!.to - second!.from) / 60}/${second!.start}/337.ts`;
  await expectAddress(page, replay);
  await expectPlaying(page);
  await callControls(page);
  await expectKey(page, 'Pause');

  await press(page, 'Enter');
  await expect.poll(() => ask(page, 'pause')).toBe('yes');
  await expectKey(page, 'Play');
  const position = Number(await ask(page, 'time-pos'));
  await press(page, 'Enter');
  await expectPlaying(page);
  // A small gap shows that the replay went on from the pause. One that had started over or jumped
  // ahead would also have to keep the same address, which is checked next.
  expect(Number(await ask(page, 'time-pos')) - position).toBeLessThan(10);
  await expectAddress(page, replay);
  await callControls(page);

  await press(page, 'ArrowRight', 'ArrowRight');
  await expectKey(page, 'Go live');
  await press(page, 'Enter');
  // Live playback returns to 340, the quality that was on before, although the replay came from
  // 337.
  await expectAddress(page, '/live/demo/demo/340');
  await expectPlaying(page);
  await expectKey(page, 'Next channel');
});

test('hears a channel in the chosen language again after another one, in Arabic from the right', async ({
  page,
  host,
}) => {
  await signIn(page, host, 'listener');
  // Only MPEG-TS channels carry language tags; HLS ones do not.
  await page.evaluate(async () => {
    const { playlistService, playlists, playlistSwitcher } = watch.services;
    const { id } = playlists.activePlaylist!;
    // The order matters: the format is stored, the playlists are read again, and the switch then
    // rebuilds the channels from them. Both force flags are there because the playlist is already
    // loaded and active.
    await playlistService.setLiveFormat(id, 'ts');
    await playlists.loadPlaylists({ force: true });
    await playlistSwitcher.switchPlaylist(id, { force: true });
  });
  await page.evaluate(() => watch.services.texts.changeLanguage('ar'));
  const expectHeard = (language: string) =>
    expect.poll(() => ask(page, 'current-tracks/audio/lang')).toBe(language);
  await tune(page, 24, 60);
  await expectPlaying(page);
  await expectHeard('fra');
  await callControls(page);
  // The row runs from the right: tracks are the third button after the next channel.
  await press(page, 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'Enter');
  await expect(page.getByRole('button', { name: 'Français' })).toBeFocused();
  await press(page, 'ArrowDown', 'Enter');
  await expectHeard('eng');
  await press(page, 'Escape');
  await expect(page.getByRole('toolbar')).toBeFocused();

  // In Arabic, left leads to the following channel. French is heard there, so the choice of
  // English belongs to the first channel alone.
  await press(page, 'ArrowUp', 'ArrowLeft');
  await press(page, 'Enter');
  await expectAddress(page, /\/(369|37[0-2])\.ts/);
  await expectHeard('fra');
  await expectPlaying(page);
  await callControls(page);
  await press(page, 'ArrowUp', 'ArrowRight', 'Enter');
  await expectAddress(page, /\/3[3-5]\.ts/);
  await expectHeard('eng');
});

test('a notice over the channel has the keys, whether the controls are there or not', async ({
  page,
  host,
}) => {
  await signIn(page, host, 'stalled');
  await tune(page, 0);
  // The first round keeps the controls on the screen, and the second hides them with ContextMenu
  // before the notice comes up.
  for (const before of [[], ['ContextMenu']]) {
    await callControls(page);
    await press(page, ...before);
    await page.evaluate(() => watch.page.show({ hasStalled: true }));
    // The locator is looked up again at each check, so it follows the focus from one button of the
    // notice to the other.
    const focused = page.getByRole('alert').locator(':focus');
    await expect(focused).toHaveText('Try again');
    await press(page, 'ArrowLeft');
    await expect(focused).toHaveText('Close');
    await page.evaluate(() => watch.page.show({ hasStalled: false }));
  }
  await callControls(page);
  await page.evaluate(() => watch.page.show({ hasStalled: true }));
  await press(page, 'Escape');
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);
});
