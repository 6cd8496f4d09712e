/*
 * Follows the channel list from signing in through the forms to the programmes in its rows, with a
 * provider run by the test that records in `asked` which channels were requested. The helpers
 * build on each other: `signIn` ends at the form for the first playlist, and `addPlaylist` fills
 * it in. One test measures which requests scrolling and passing time cause, the other holds back a
 * provider's answers until its playlist has been left.
 */
import type { Page } from '@playwright/test';
import { test } from './backend_witness.ts';
import { GuideProvider } from './guide_provider.ts';
import type { HostProcess } from './host_process.ts';
import { expect } from './test.ts';

/**
 * A string has to match the whole name, while a pattern may match part of it. Of several matches
 * the last in the document is taken.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).last();
const press = (page: Page, name: string | RegExp) => button(page, name).tap();
const fill = (page: Page, name: string, text: string) =>
  page.getByRole('textbox', { name, exact: true }).last().fill(text);

/**
 * The account is created through the host's service first, so the form has something to sign in
 * to. Waiting for the heading ensures that the playlist form is there for what follows.
 */
async function signIn(page: Page, host: HostProcess, email: string) {
  const account = { email, password: 'correct horse' };
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body: JSON.stringify(account) });
  await page.goto(host.address);
  await press(page, 'Skip');
  await fill(page, 'E-mail address', email);
  await fill(page, 'Password', account.password);
  await press(page, 'Sign in');
  await expect(page.getByRole('heading', { name: 'Your first playlist' })).toBeVisible();
}
async function addPlaylist(page: Page, { address, name }: GuideProvider) {
  await fill(page, 'Server address', address);
  await fill(page, 'User name', 'ada');
  await fill(page, 'Password', 'ada');
  await fill(page, 'Name (optional)', name);
  await press(page, 'Add playlist');
}
const inHeader = (page: Page, name: string) => page.getByRole('banner').getByRole('button', { name });
/**
 * An exact text keeps `Home 1` apart from `Home 10`, and the limit to the live tab ignores buttons
 * of the same name elsewhere.
 */
const row = (page: Page, name: string) =>
  page
    .locator('[data-tab=liveTv]')
    .getByRole('button')
    .filter({ has: page.getByText(name, { exact: true }) });

test('asks for the programmes of the channels in view alone, and again when they have ended', async ({
  page,
  own: { host },
}) => {
  test.setTimeout(90_000);
  // Installed before the first page loads, so that the jump of two hours further down also reaches
  // the application's timers.
  await page.clock.install();
  const provider = await GuideProvider.start('Home', 300);
  await signIn(page, host, 'ada@example.org');
  await addPlaylist(page, provider);
  await expect(row(page, 'Home 1')).toContainText('Home show of channel 1', { timeout: 30_000 });
  await expect(row(page, 'Home 1')).toContainText('Then Home film of channel 1');
  await page.waitForTimeout(1000);
  // Those that are probably looked at first.
  expect(Math.max(...provider.asked)).toBeLessThanOrEqual(30);

  // Drops the prefetched channels from the record, so the bounds below judge the scrolling alone.
  provider.asked = [];
  await row(page, 'Home 1').evaluate(async (element) => {
    const scroller = element.closest('[class*=scroller]')!;
    // A fling, which shows all of them for a moment.
    for (let way = 0; way <= 110 * 200; way += 1100) {
      scroller.scrollTop = way;
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
  });
  await expect(row(page, 'Home 203')).toContainText('show of channel 203', { timeout: 10_000 });
  // Channels that were merely passed must not be in the record: one request for channel 100 would
  // break this bound. The margin around 203 allows for rows just outside the view.
  expect(Math.min(...provider.asked)).toBeGreaterThanOrEqual(194);
  expect(Math.max(...provider.asked)).toBeLessThanOrEqual(214);
  expect(new Set(provider.asked).size).toBe(provider.asked.length);

  // Emptied again, so that 203 can return only through a request made after the programmes have
  // ended.
  provider.asked = [];
  await page.clock.fastForward('02:00:00');
  await expect.poll(() => provider.asked).toContain(203);
  expect(Math.min(...provider.asked)).toBeGreaterThanOrEqual(194);
  provider.close();
});

test('shows nothing of the playlist that was left while its programmes were on their way', async ({
  page,
  own: { host },
}) => {
  test.setTimeout(90_000);
  const [home, holiday] = [await GuideProvider.start('Home', 300), await GuideProvider.start('Holiday', 300)];
  await signIn(page, host, 'bea@example.org');
  await addPlaylist(page, holiday);
  await expect(row(page, 'Holiday 1')).toContainText('Holiday show', { timeout: 30_000 });
  let open = () => {};
  // Programmes of Home wait until `open` is called. The assignment happens at once, as a promise
  // runs its executor immediately.
  home.gate = new Promise<void>((resolve) => {
    open = resolve;
  });
  await inHeader(page, 'Holiday').tap();
  await press(page, 'Add a playlist');
  await addPlaylist(page, home);
  await press(page, 'Start watching');
  await expect(row(page, 'Home 1')).toBeVisible({ timeout: 20_000 });
  // Some requests must be on their way before the playlist is left, or nothing could arrive late.
  await expect.poll(() => home.asked.length).toBeGreaterThan(3);

  await inHeader(page, 'Home').tap();
  await press(page, /^Holiday/);
  await expect(row(page, 'Holiday 1')).toBeVisible({ timeout: 20_000 });
  // Released only now that Holiday is back on screen, when a late answer could end up in its rows.
  open();
  await expect(row(page, 'Holiday 1')).toContainText('Holiday show');
  // Gives the late answers time to arrive; the count of 0 would otherwise hold simply because they
  // were not there yet.
  await page.waitForTimeout(1000);
  await expect(page.getByText(/^Home (show|film)/)).toHaveCount(0);
  home.close();
  holiday.close();
});
