/*
 * Operates the channel list, its side panel and the guide of the TV layout by keys, on a test page
 * that exposes the application's services as `tvShell`. What the screen shows is compared with
 * those services, and for past programmes with the provider's own answer. The address given to the
 * player is the proof that the right stream or replay was chosen. Focus and highlighted row carry
 * over from one step to the next, so the presses depend on their order.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { hold, press } from '../support/by_keys.ts';
import { type App, expect, test } from '../support/signed_in.ts';

test.beforeAll(() => buildPage('e2e/support/tv_page'));
// The demo provider lives in Paris: five or six hours from here.
test.use({ timezoneId: 'Etc/GMT+4' });

/** The highlighted row of the focused list. */
const highlighted = (page: Page) => page.locator(':focus [data-highlighted]');
const focused = (page: Page) => page.locator(':focus');
const panel = (page: Page) => page.getByRole('dialog').locator('section');

/**
 * Keys pressed before the list has the focus and a highlighted row would be lost, so each test
 * starts from here. The returned address lets a test question the provider directly.
 */
async function openDemo(page: Page, app: App) {
  await app.open('Live TV', '/tv_page/index.html?all');
  await expect(focused(page)).toHaveAccessibleName('Channels');
  await expect(highlighted(page)).toBeVisible();
  return app.demoAddress;
}
/** Checks the stream address that the player was opened with. */
const expectAddress = (page: Page, address: string) =>
  expect
    .poll(() =>
      page.evaluate(
        () =>
          (tvShell.services.navigator.current.page as { props?: { streamUrl?: string } })?.props?.streamUrl,
      ),
    )
    .toContain(address);
/**
 * The channel comes back as a plain copy made when the page was asked; later changes in the page
 * do not show in it.
 */
const channelNamed = (page: Page, name: string) =>
  page.evaluate(
    (wanted) => tvShell.services.liveTv.channels.find((channel) => channel.name.includes(wanted))!,
    name,
  );

test('a category, a channel and its quality are chosen; the focus is where it was after each way', async ({
  page,
  app,
}) => {
  await openDemo(page, app);
  // `data-row` counts from 0, so two steps down from the first row give 2. The end of this test
  // returns to that place.
  await press(page, 'ArrowDown', 'ArrowDown');
  await expect(highlighted(page)).toHaveAttribute('data-row', '2');

  await press(page, 'ArrowLeft');
  await expect(highlighted(page)).toContainText('All');
  // The category after All starts at its own row 0, and the next step down leads to row 1, where
  // the focus is expected after the player closes.
  await press(page, 'ArrowDown', 'ArrowRight');
  await expect(focused(page)).toHaveAccessibleName('Channels');
  const belragard = await channelNamed(page, 'Belragard One');
  await press(page, 'ArrowDown');
  await expect(page.getByText(/belragard one/i).last()).toBeVisible();
  await hold(page, 'Enter');
  await expect(focused(page)).toContainText('Automatic');
  // The panel lists Automatic first and the versions after it, so two steps down reach the second
  // version.
  await press(page, 'ArrowDown', 'ArrowDown');
  await expect(focused(page)).toHaveText('FHD');
  await press(page, 'Enter');
  const fhd = belragard.versions.find(({ quality }) => quality === 'FHD')!;
  // Were both ids equal, the address check below would also pass if the choice had been ignored.
  expect(fhd.streamId).not.toBe(belragard.streamId);
  await expectAddress(page, `/live/demo/demo/${fhd.streamId}`);

  // Goes back until nothing is left to close, so the test need not know how many pages the player
  // put on top. The pause lets one page go before the next question.
  while (await page.evaluate(() => tvShell.services.navigator.canPop)) {
    await press(page, 'Escape');
    await page.waitForTimeout(100);
  }
  await expect(highlighted(page)).toHaveAttribute('data-row', '1');
  await hold(page, 'Enter');
  await expect(focused(page)).toContainText('your choice');
  // Neither arrow leaves the panel.
  await press(page, 'ArrowLeft', 'ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowUp');
  await expect(focused(page)).toContainText('Automatic');
  // The extra item stands for the step off Automatic. With three versions that makes four presses:
  // three to walk through the versions and one to reach the entry below them.
  for (const _ of ['automatic', ...belragard.versions]) await press(page, 'ArrowDown');
  await expect(focused(page)).toHaveText('Add to favourites');
  await press(page, 'Enter');
  await expect(focused(page)).toHaveText('Remove from favourites');
  await press(page, 'ArrowDown', 'Enter');
  await expect(panel(page).getByRole('heading', { name: 'Replays' })).toBeVisible();
  // Each Escape closes one level: first the replays, back to the entry that opened them, then the
  // panel, back to the channel's row.
  await press(page, 'Escape');
  await expect(focused(page)).toHaveText('Replays');
  await press(page, 'Escape');
  await expect(highlighted(page)).toHaveAttribute('data-row', '1');

  // Each category keeps its place.
  await press(page, 'ArrowLeft', 'ArrowUp', 'ArrowRight');
  await expect(highlighted(page)).toHaveAttribute('data-row', '2');
  // From row 2, two steps lead to row 0 and the third leaves the list for the tabs above it.
  await press(page, 'ArrowUp', 'ArrowUp', 'ArrowUp');
  await expect(focused(page)).toHaveText('Channels');
  await press(page, 'ArrowDown');
  await expect(highlighted(page)).toHaveAttribute('data-row', '0');
});
/** Asks the provider for a channel's past programmes, newest first. */
async function pastOf(provider: string, channel: number) {
  const query = `username=demo&password=demo&action=get_simple_data_table&stream_id=${channel}`;
  const answer = await fetch(`${provider}/player_api.php?${query}`);
  const { epg_listings: rows } = (await answer.json()) as { epg_listings: Record<string, string>[] };
  // Titles arrive in base64. The start stays in the provider's local time and only changes its
  // form, so that `20:15:00` after the day becomes `:20-15`, as replay addresses want it. Lengths
  // and the comparison with now use the timestamps, which no time zone shifts: 5400 seconds give
  // 90 minutes.
  return rows
    .map((row) => ({
      title: Buffer.from(row.title!, 'base64').toString(),
      start: row.start!.replace(/^(\S+) (\d\d):(\d\d).*$/, '$1:$2-$3'),
      minutes: (Number(row.stop_timestamp) - Number(row.start_timestamp)) / 60,
      stop: Number(row.stop_timestamp),
    }))
    .filter(({ stop }) => stop <= Date.now() / 1000)
    .sort((one, other) => other.stop - one.stop);
}

test('in the guide the viewer goes two programmes back and sees that one again', async ({ page, app }) => {
  const provider = await openDemo(page, app);
  // Gives the hour and minute in the page's time zone. It is asked again at each attempt, so a
  // minute that turns in between does no harm.
  const clock = () => page.evaluate(() => new Date().toTimeString().slice(0, 5));
  // At the end of its line, while "Next · 02:15" is followed by a name.
  await expect.poll(async () => page.getByText(new RegExp(` · ${await clock()}$`)).isVisible()).toBe(true);
  const streamId = await page.evaluate(() => tvShell.services.liveTv.channels[0]!.streamId);
  // The newest past programme is skipped: one step left of the current one leads to it, and two
  // steps to `second`.
  const [, second] = await pastOf(provider, streamId);
  await press(page, 'ArrowUp', 'ArrowRight', 'Enter');
  await expect(focused(page)).toHaveText('Guide');
  await press(page, 'ArrowDown');
  await expect(focused(page)).toHaveAccessibleName('Guide');
  const pointed = page.getByRole('heading', { level: 2 });
  const titleOnAir = () =>
    page.evaluate((id) => tvShell.services.liveTv.currentProgrammeFor(id)?.title ?? '', streamId);
  // The title is empty until the guide has arrived. Reading it sooner would leave `onAir` with
  // nothing to compare against.
  await expect.poll(titleOnAir).not.toBe('');
  const onAir = await titleOnAir();
  await expect(pointed).toHaveText(onAir);
  // Past programmes arrive a moment after the current one.
  await expect
    .poll(() => page.evaluate((id) => tvShell.services.liveTv.programmesForChannel(id).length, streamId))
    .toBeGreaterThan(8);
  await press(page, 'ArrowLeft', 'ArrowLeft');
  await expect(pointed).toHaveText(second!.title);
  await expect(page.getByText('Watch the replay')).toBeVisible();
  await press(page, 'Enter');
  // Length, start and channel all come from the provider's own answer, so a start converted to the
  // viewer's time zone, hours away, would not match.
  await expectAddress(page, `/timeshift/demo/demo/${second!.minutes}/${second!.start}/${streamId}.ts`);
  while (await page.evaluate(() => tvShell.services.navigator.canPop)) {
    await press(page, 'Escape');
    await page.waitForTimeout(100);
  }
  await expect(pointed).toHaveText(second!.title);
  // In the past, Escape first returns to the programme on air and stays in the guide; Enter there
  // opens the live stream instead of a replay.
  await press(page, 'Escape');
  await expect(pointed).toHaveText(onAir);
  await press(page, 'Enter');
  await expectAddress(page, `/live/demo/demo/`);
});
