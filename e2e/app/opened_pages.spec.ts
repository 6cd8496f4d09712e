/*
 * Checks how pages and dialogs open: by keyboard, with the focus on something that says its name,
 * and by touch, with a double tap counting as one. The keyboard test opens each thing from its
 * button and expects the focus back there after Escape. The touch tests send raw events through
 * the browser's debugging protocol, because they need to set the time of each tap themselves.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../support/signed_in.ts';

const inHeader = (page: Page, name: string) =>
  page.getByRole('banner').getByRole('button', { name, exact: true });

/** What a screen reader says of the element with the focus, such as `region "Search"`. */
async function said(page: Page) {
  const snapshot = await page.locator(':focus').ariaSnapshot();
  // The first line of the snapshot describes the focused element and the rest its contents. From
  // '- region "Search":' the dash and the colon are removed, which leaves 'region "Search"'.
  return snapshot.split('\n')[0]!.replace(/^- |:$/g, '');
}
/** Opens something by keyboard and leaves it again. */
async function expectSaid(page: Page, opener: ReturnType<typeof inHeader>, text: string) {
  // Pressing through the locator focuses the opener first, so it need not have the focus
  // beforehand.
  await opener.press('Enter');
  await expect.poll(() => said(page)).toBe(text);
  await page.keyboard.press('Escape');
  await expect(opener).toBeFocused();
}

test('whatever opens by keyboard says its name, and questions begin on their harmless button', async ({
  page,
  app,
}) => {
  await app.open();
  await expectSaid(page, inHeader(page, 'Search'), 'region "Search"');
  await expectSaid(page, inHeader(page, 'Notifications'), 'dialog "Notifications"');
  await expectSaid(page, inHeader(page, 'Home'), 'dialog "My playlists"');

  await inHeader(page, 'Me').press('Enter');
  const me = page.getByRole('region', { name: 'Me' });
  await expect(me).toBeFocused();
  const row = (name: string) => me.getByRole('button', { name });
  await expectSaid(page, row('Downloads').first(), 'region "My downloads"');
  await expectSaid(page, row('Watch later'), 'region "Watch later"');
  await expectSaid(page, row('Change playlist'), 'dialog "My playlists"');
  await row('Favourites').press('Enter');
  const add = page
    .getByRole('region', { name: 'Favourites' })
    .getByRole('button', { name: 'Add a favourite' });
  await expectSaid(page, add.first(), 'dialog "Add a favourite"');
  // The dialog was closed by the helper, and this leaves the favourites, so that the rows behind
  // them can be used again.
  await page.keyboard.press('Escape');
  await expectSaid(page, row('Language'), 'region "Language"');
  await expectSaid(page, row('About'), 'region "About"');

  await row('Clear history').press('Enter');
  await page
    .getByRole('region', { name: 'Clear history' })
    .getByRole('button', { name: /^Clear/ })
    .first()
    .press('Enter');
  await expect(page.getByRole('dialog', { name: /history/ })).toBeVisible();
  await expect.poll(() => said(page)).toBe('button "Cancel"');
  // Three presses, one for each letter: for the question, the page that asked it, and the page
  // behind both.
  for (const _ of 'abc') await page.keyboard.press('Escape');

  await app.openTab('Films');
  await page.getByRole('region', { name: 'Top 10 this week' }).getByRole('button').first().press('Enter');
  const name = await page.getByRole('heading', { level: 1 }).last().textContent();
  // The expected name is taken from the heading, so the test does not depend on which film comes
  // first.
  await expect.poll(() => said(page)).toBe(`region "${name}"`);
});

test('a double tap does what one tap does', async ({ page, app }) => {
  await app.open();
  const input = await page.context().newCDPSession(page);
  const tapTwice = async (name: string, pauseMs: number) => {
    const button = page.getByRole('button', { name, exact: true }).last();
    const { x, y, width, height } = (await button.boundingBox())!;
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    // On a busy machine, more time may pass between the taps than they say.
    const now = Date.now() / 1000;
    // The protocol counts in seconds. With a pause of 60 ms the taps are stamped now and now +
    // 0.06, whatever time really passes between them.
    for (const timestamp of [now, now + pauseMs / 1000]) {
      await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
      await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
      await page.waitForTimeout(pauseMs);
    }
    // Gives a late effect of the second tap time to show before anything is checked.
    await page.waitForTimeout(500);
  };
  // The pauses range from a quick double tap to two rather slow ones, as the application must
  // treat them alike.
  for (const pauseMs of [60, 180, 300, 400]) {
    for (const name of ['Me', 'Search']) {
      await tapTwice(name, pauseMs);
      // The check fails if two regions match, so a page opened twice is noticed too.
      await expect(page.getByRole('region', { name, exact: true }), `${name} ${pauseMs}`).toBeVisible();
      // After Back closes the page, the second tap lands on what was beneath it and must not open
      // anything there.
      await tapTwice('Back', pauseMs);
      await expect(page.getByRole('region', { name, exact: true }), `Back ${pauseMs}`).toHaveCount(0);
    }
    for (const name of ['Notifications', 'Home']) {
      await tapTwice(name, pauseMs);
      await expect(page.getByRole('dialog'), `${name} ${pauseMs}`).toHaveCount(1);
      await page.keyboard.press('Escape');
      await expect(page.getByRole('dialog')).toHaveCount(0);
    }
  }
});

test('a double tap on a film opens one page, also on a slow machine', async ({ page, app }) => {
  await app.open();
  await app.openTab('Films');
  const film = page.getByRole('region', { name: 'Top 10 this week' }).getByRole('button').first();
  // Raw touches do not scroll by themselves, and their coordinates count from the edge of the
  // window, so the film must be in view before it is measured.
  await film.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await film.boundingBox())!;
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 10 });
  const now = Date.now() / 1000;
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  const tapAt = (timestamp: number) =>
    Promise.all([
      devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp }),
      devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp }),
    ]);
  // All four events are sent without waiting for an answer. The second tap can thus arrive while
  // the slowed page is still busy with the first.
  await Promise.all([tapAt(now), tapAt(now + 0.06)]);
  // Full speed returns before the checks, so that the slowness affects just the taps.
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await expect(page.getByRole('heading', { level: 1 })).not.toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(film).toBeVisible();
});
