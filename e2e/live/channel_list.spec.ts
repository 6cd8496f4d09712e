/*
 * Checks the touch version of the channel list against providers that the test runs itself and
 * that record which channels' programmes were requested. The tests empty `requestedChannels` just
 * before the step they examine, so whatever is in it afterwards was caused by that step. Provider
 * switches such as `isDown` and `gate` create the outages and late answers, and `host` is stopped
 * and restarted in the last test. Checks that something is absent come after a fixed wait, because
 * they would otherwise pass before the unwanted thing had time to appear.
 */
import type { Page } from '@playwright/test';
import { addPlaylist, button, tap } from '../support/by_touch.ts';
import { GuideProvider } from '../support/guide_provider.ts';
import { expect, test } from '../support/signed_in.ts';

test.use({ demo: null });
// The home's feed asks the device to collect a guide, which would add to the requests that these tests count.
test.beforeEach(({ app }) => app.weather.on('/explorer/all', { status: 503 }));

const inHeader = (page: Page, name: string) => page.getByRole('banner').getByRole('button', { name });
/**
 * The exact text keeps `Home 1` from matching `Home 10` or `Home 100`, and the tab's own container
 * keeps out buttons elsewhere on the page.
 */
const row = (page: Page, name: string) =>
  page
    .locator('[data-tab=liveTv]')
    .getByRole('button')
    .filter({ has: page.getByText(name, { exact: true }) });

/** A finger that draws the list down from its top. */
async function pullDown(page: Page) {
  // Playwright's touchscreen can only tap, so the drag is sent through the browser's debugging
  // protocol. A `touchEnd` has to carry no points, which is what leaving out `y` gives.
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 200, y }] : [] });
  await touch('touchStart', 250);
  // Nineteen moves of 10 px lead from 250 to 440, so the list sees a gradual drag of 190 px and
  // not one jump.
  for (let y = 260; y <= 440; y += 10) await touch('touchMove', y);
  await touch('touchEnd');
}

test('asks for the programmes of the channels in view alone, and again when they have ended', async ({
  page,
  app,
}) => {
  // The clock has to be in place before the application loads, or its timers would be real ones
  // that `pauseAt` and `fastForward` cannot reach.
  await page.clock.install();
  const provider = await GuideProvider.start('Home', 300);
  await app.addPlaylist(provider.playlist);
  await app.open('TV');
  await expect(row(page, 'Home 1')).toContainText('Home show of channel 1');
  await expect(row(page, 'Home 1')).toContainText('Then Home film of channel 1');
  await page.waitForTimeout(1000);
  // Only the first channels are prefetched.
  expect(Math.max(...provider.requestedChannels)).toBeLessThanOrEqual(30);

  provider.requestedChannels = [];
  // The scroll position belongs to an ancestor of the row. Holding on to that element matters,
  // since the row it was found by may leave the list while scrolling.
  const list = await row(page, 'Home 1').evaluateHandle((element) => element.closest('[class*=scroller]')!);
  const topOf = async (name: string) => (await row(page, name).boundingBox())!.y;
  // Measured from two neighbouring rows, so the scroll distances below follow the layout: with
  // rows of 80 px, `first` = 200 gives a `scrollTop` of 16000.
  const rowHeight = (await topOf('Home 2')) - (await topOf('Home 1'));
  // A fling shows all of them for a moment, which lasts longer on a busy machine: the
  // clock of the page stands still.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  // Twenty-one stops, ten rows apart, end about 200 rows down, where Home 203 is in view. The 20
  // ms between them are real time, while timers in the page do not advance.
  for (let first = 0; first <= 200; first += 10) {
    await list.evaluate((scroller, top) => {
      scroller.scrollTop = top;
    }, first * rowHeight);
    await page.waitForTimeout(20);
  }
  await page.clock.resume();
  await expect(row(page, 'Home 203')).toContainText('show of channel 203');
  // On a busy machine the last of the prefetched ones are requested only now.
  const requested = () => provider.requestedChannels.filter((channel) => channel > 30);
  // The bounds leave some rows of margin on both sides of the view around 203. A request for a
  // channel that was merely passed, such as 120, would break the lower one.
  expect(Math.min(...requested())).toBeGreaterThanOrEqual(194);
  expect(Math.max(...requested())).toBeLessThanOrEqual(214);
  // A set drops repeats, so equal sizes mean that no channel was requested twice.
  expect(new Set(requested()).size).toBe(requested().length);

  provider.requestedChannels = [];
  // Two hours take the clock past the end of the programmes on show. The list was emptied before,
  // so finding 203 in it again means a new request.
  await page.clock.fastForward('02:00:00');
  await expect.poll(requested).toContain(203);
  expect(Math.min(...requested())).toBeGreaterThanOrEqual(194);
  provider.close();
});

test('shows nothing of the playlist that was left while its programmes were on their way', async ({
  page,
  app,
}) => {
  const [home, holiday] = [await GuideProvider.start('Home', 300), await GuideProvider.start('Holiday', 300)];
  await app.addPlaylist(holiday.playlist);
  await app.open('TV');
  await expect(row(page, 'Holiday 1')).toContainText('Holiday show');
  let open = () => {};
  // The provider's programmes wait for this promise. Its executor runs at once, so `open` is the
  // real resolver before anything is tapped.
  home.gate = new Promise<void>((resolve) => {
    open = resolve;
  });
  await inHeader(page, 'Holiday').tap();
  await tap(page, 'Add a playlist');
  await addPlaylist(page, home);
  await tap(page, 'Start watching');
  await expect(row(page, 'Home 1')).toBeVisible();
  // Home must be left with requests under way, otherwise there would be no late answers to ignore.
  await expect.poll(() => home.requestedChannels.length).toBeGreaterThan(1);

  // The list of playlists opens only when the switch is over.
  const left = page.getByRole('dialog').getByRole('radio', { name: /^Holiday/ });
  await expect(async () => {
    if (await left.isHidden()) await inHeader(page, 'Home').tap({ timeout: 2000 });
    await expect(left).toBeVisible({ timeout: 2000 });
  }).toPass();
  await left.tap();
  await expect(row(page, 'Holiday 1')).toBeVisible();
  // The held answers are let go when Holiday is on screen again, which is the moment when they
  // could land in the wrong list.
  open();
  await expect(row(page, 'Holiday 1')).toContainText('Holiday show');
  await page.waitForTimeout(1000);
  await expect(page.getByText(/^Home (show|film)/)).toHaveCount(0);
  home.close();
  holiday.close();
});

test('a silent provider is told apart from an empty one, and a held channel becomes a favourite', async ({
  page,
  app,
}) => {
  const provider = await GuideProvider.start('Home', 40);
  provider.isDown = true;
  await app.addPlaylist(provider.playlist);
  await app.open('TV');
  await expect(page.getByRole('alert')).toContainText('Your provider is not sending its list');
  provider.isDown = false;
  // The page may have asked again by itself a moment before.
  const asksAgain = tap(page, 'Try again').catch(() => {});
  // If the page has recovered by itself, the button is gone and the tap fails; that failure is
  // swallowed and the row ends the wait instead.
  await Promise.race([asksAgain, row(page, 'Home 1').waitFor()]);
  await expect(row(page, 'Home 1')).toContainText('Home show');
  // Emptied before the gesture, so that channel 1 can get into the list only by a request made
  // after it.
  provider.requestedChannels = [];
  await pullDown(page);
  await expect.poll(() => provider.requestedChannels).toContain(1);

  await tap(page, 'Favourites');
  await expect(page.getByText('No favourite channel yet')).toBeVisible();
  await tap(page, 'News');
  await expect(row(page, 'Home 1')).toHaveCount(0);
  // Keeping the pointer down for 600 ms makes this a hold, which opens the channel's menu where a
  // short tap would not.
  await row(page, 'Home 4').click({ delay: 600 });
  await tap(page, 'Add to favourites');
  await tap(page, 'Favourites');
  await expect(row(page, 'Home 4')).toBeVisible();
  await expect(row(page, 'Home 2')).toHaveCount(0);

  // The category is still chosen after a restart.
  await app.open('TV');
  await expect(row(page, 'Home 4')).toBeVisible();
  await expect(button(page, 'Favourites')).toHaveAttribute('aria-pressed', 'true');
  provider.close();
});

test('the list comes back by itself after the host was away', async ({ page, app, host }) => {
  const provider = await GuideProvider.start('Home', 40);
  provider.isDown = true;
  await app.addPlaylist(provider.playlist);
  await app.open('TV');
  await expect(page.getByRole('alert')).toContainText('Your provider is not sending its list');
  await host.stop();
  await tap(page, 'Try again');
  // Calls wait ten seconds for a host that restarts.
  await expect(page.getByRole('alert')).toContainText('Korvello has stopped running', { timeout: 90_000 });
  // The provider recovers before the host does, and nothing is tapped after the restart, so the
  // row can appear only if the page asks again by itself.
  provider.isDown = false;
  await host.restart();
  await expect(row(page, 'Home 1')).toBeVisible();
  provider.close();
});
