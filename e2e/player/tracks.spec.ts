/*
 * Checks that a choice of sound, subtitles, timing or speed reaches the player, and that it comes
 * back for the episode, series or channel it was made for. The tests open something through the
 * page's `watch` object, tap in the player's dialog and then ask the last player which track or
 * value it really uses. Between two viewings `leave` waits for playback to end, so that the next
 * one starts from the stored choices.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

const PASSWORD = 'correct horse';
/**
 * The name becomes the e-mail address, so tests that pass different names do not find each other's
 * stored choices.
 */
async function signIn(page: Page, host: HostProcess, name: string) {
  const email = `${name}@example.org`;
  const body = JSON.stringify({ email, password: PASSWORD });
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body });
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
  await page.evaluate((given) => watch.signIn(...given), [email, PASSWORD, 'demo'] as const);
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
const expectHeard = (page: Page, language: string | null) =>
  expect.poll(() => ask(page, 'current-tracks/audio/lang')).toBe(language);
/**
 * Null is what `ask` gives when no subtitle language can be read, as with subtitles turned off.
 */
const expectRead = (page: Page, language: string | null) =>
  expect.poll(() => ask(page, 'current-tracks/sub/lang')).toBe(language);
const expectPlaying = (page: Page) =>
  expect.poll(async () => Number(await ask(page, 'time-pos'))).toBeGreaterThan(0.5);
const delays = async (page: Page) => [
  Number(await ask(page, 'audio-delay')),
  Number(await ask(page, 'sub-delay')),
];
/** The controls hide on a timer, which on a busy machine can fire before the tap. */
async function press(page: Page, name: string, opened = page.getByRole('dialog')) {
  const controls = page.getByTestId('controls');
  // The whole sequence is tried again until it works. It ends at once if the wanted element is
  // already open, so a slow success does not lead to a second tap on the button.
  await expect(async () => {
    if (await opened.isVisible()) return;
    if (await controls.evaluate((element) => 'hidden' in element.dataset))
      await page.touchscreen.tap(195, 200);
    // The short limit ends an attempt whose button has vanished, and the next one brings the
    // controls back first.
    await page.getByRole('button', { name, exact: true }).tap({ timeout: 2000 });
    await expect(opened).toBeVisible({ timeout: 1000 });
  }).toPass();
}
/**
 * Sound and subtitles offer the same languages in one dialog, so a name can occur twice. `at` 0
 * takes the first, for the sound, and `SUBTITLES` the second.
 */
const choose = (page: Page, name: string, at = 0) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).nth(at).tap();
async function leave(page: Page) {
  await page.evaluate(() => watch.page.exitPlayer());
  await expect.poll(() => page.evaluate(() => watch.services.playback.isPlaying)).toBe(false);
}

const SUBTITLES = 1;

test('a series goes on in the languages chosen for an episode, after a restart of the page too', async ({
  page,
  host,
}) => {
  const open = (episodeIndex: number) =>
    page.evaluate((index) => {
      const episodes = [1, 2].map((episodeNum) => ({ season: 1, episodeNum }) as never);
      // Both episodes carry the same choice key, so a language chosen in one is found again in the
      // other.
      const series = {
        playlistId: 'home',
        seriesId: 'lighthouse',
        trackChoiceKeys: ['series:lighthouse'],
        tmdbId: 7,
        seasonEpisodes: episodes,
        episodeIndex: index,
      };
      watch.open({ kind: 'episode', streamUrl: watch.clip, ...series });
    }, episodeIndex);
  await signIn(page, host, 'series');
  // The preference has two letters and the tracks have three, so `en` must find `eng`.
  await page.evaluate(() => watch.services.playbackPreferences.setPreferredSubtitleLang('en'));
  await open(0);
  await expectHeard(page, 'eng');
  await expectRead(page, 'eng');
  await expectPlaying(page);

  await press(page, 'Audio and subtitles');
  await choose(page, 'Français');
  await expectHeard(page, 'fra');
  await choose(page, 'Français', SUBTITLES);
  await expectRead(page, 'fra');
  await choose(page, 'Audio +0.5 s');
  // The label holds a true minus sign, and a hyphen would not match it.
  await choose(page, 'Subtitles −0.1 s');
  await expect.poll(() => delays(page)).toEqual([0.5, -0.1]);
  await leave(page);

  await open(1);
  await expectHeard(page, 'fra');
  await expectRead(page, 'fra');
  // Languages go with the series but delays with the episode. The second one starts at 0 and 0,
  // and the first gets its 0.5 and -0.1 back at the end.
  expect(await delays(page)).toEqual([0, 0]);
  await press(page, 'Audio and subtitles');
  await choose(page, 'Off');
  await expectRead(page, null);
  await leave(page);

  const atBackend = () =>
    page.evaluate(async () => JSON.stringify((await watch.services.http.get('/profiles')).json()));
  // The reload below drops what the page holds in memory, so the choice must have reached the
  // backend before it.
  await expect.poll(atBackend).toContain('"subLang":"off"');
  await page.reload();
  await page.waitForFunction(() => 'watch' in globalThis);
  // The page is not signed in by hand again: the stored profile is loaded first and then made
  // active.
  await page.evaluate(async () => {
    await watch.services.profiles.bootstrap();
    await watch.services.profiles.restoreActiveProfile();
  });
  await open(0);
  await expectHeard(page, 'fra');
  // A read that fails gives null too, so null says that subtitles are off only once the film is
  // running.
  await expectPlaying(page);
  await expectRead(page, null);
  expect(await delays(page)).toEqual([0.5, -0.1]);
});

test('a channel is heard as it was left, whatever was watched in between', async ({ page, host }) => {
  await signIn(page, host, 'channels');
  await page.evaluate(() => {
    const channels = watch.services.liveTv.channels.slice(0, 2);
    void watch.services.liveTuner.playLiveChannel(channels[0]!, { channels });
  });
  await expectPlaying(page);
  // This button opens no dialog, so the entry it reveals is what tells that the press worked.
  await press(page, 'More', page.getByRole('button', { name: 'Audio and subtitles', exact: true }));
  await press(page, 'Audio and subtitles');
  // HLS channels carry no language tags.
  await choose(page, 'Track 2');
  // Without a language the track is told by its id, which the player gives as text.
  const expectTrack = (id: string) => expect.poll(() => ask(page, 'current-tracks/audio/id')).toBe(id);
  await expectTrack('2');
  // The second channel was never changed and plays track 1. Back on the first, track 2 must return
  // without being chosen again.
  for (const [at, id] of [
    [1, '1'],
    [0, '2'],
  ] as const) {
    await page.evaluate(async (index) => {
      const { view, parts } = watch.page;
      await parts.channels.switchChannel(view.zapChannels[index]!);
    }, at);
    await expectTrack(id);
    await expectPlaying(page);
  }
});

test('a film plays at the chosen speed, and its button tells', async ({ page }) => {
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
  await page.evaluate(() => watch.open({ streamUrl: watch.clip }));
  await expectPlaying(page);
  await press(page, 'More', page.getByRole('button', { name: 'Speed', exact: true }));
  await press(page, 'Speed');
  await choose(page, '1.5x');
  await expect.poll(async () => Number(await ask(page, 'speed'))).toBe(1.5);
  // Going back closes the dialog and not the film, whose button now bears the speed.
  await page.goBack();
  await expect(page.getByRole('button', { name: '1.5x' })).toBeVisible();
});
