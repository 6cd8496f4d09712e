/*
 * Clicks with both mouse buttons on empty places of a television page and checks that the focus
 * stays where the remote had it. This is repeated on the tabs, in a dialog, on a film's page and
 * in the player, with key presses in between to show that the remote still works. Meanwhile a
 * listener in the page collects context menus that nobody prevented, and the list is compared with
 * an empty one at the end.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../support/signed_in.ts';

/** A point of the page in front that belongs to nothing that can be pressed. */
const freePlace = (page: Page) =>
  page.evaluate(() => {
    const isFree = (x: number, y: number) =>
      !document
        .elementFromPoint(x, y)
        ?.closest('a, button, input, textarea, [role=button], [tabindex="0"], [data-focus-list], nav');
    // The search goes from the bottom right in steps of 20 px. In a window of 1920 by 1080 it
    // begins at 1900, 1060 and moves left before it moves up.
    for (let y = innerHeight - 20; y > 0; y -= 20)
      for (let x = innerWidth - 20; x > 0; x -= 20) if (isFree(x, y)) return { x, y };
    throw new Error('no free place');
  });

/** Clicks beside everything. The remote's keys must then do what they did before. */
async function clickBeside(page: Page) {
  // The handle holds the element itself, so a new element with the same text in its place would
  // not pass as the same focus.
  const before = await page.evaluateHandle(() => document.activeElement);
  const { x, y } = await freePlace(page);
  await page.mouse.click(x, y);
  await expect.poll(() => before.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.mouse.click(x, y, { button: 'right' });
  await expect.poll(() => before.evaluate((element) => element === document.activeElement)).toBe(true);
}

test('a click beside everything leaves the remote its focus, and the browser shows no menu of its own', async ({
  page,
  app,
}) => {
  await page.addInitScript(() => {
    const menus: string[] = [];
    Object.assign(window, { menus });
    addEventListener(
      'contextmenu',
      (event) => setTimeout(() => event.defaultPrevented || menus.push('menu')),
      true,
    );
  });
  await app.open();
  const focused = page.locator(':focus');
  for (const tab of ['Home', 'Films', 'Series', 'Live TV', 'Agenda', 'Settings']) {
    await app.openTab(tab);
    await expect(page.locator('[data-tab]:not([inert]) :focus')).toBeVisible();
    await clickBeside(page);
  }

  await app.openTab('Live TV');
  await app.press('ArrowRight');
  await expect(focused).toHaveAccessibleName('Channels');
  await app.press('ContextMenu');
  const dialog = page.getByRole('dialog');
  await expect(dialog.locator(':focus')).toBeVisible();
  await clickBeside(page);
  await app.press('Escape');
  await expect(dialog).toHaveCount(0);

  await app.openTab('Films');
  await app.press('ArrowDown', 'Enter');
  await expect(focused).toHaveText(/Watch/);
  await clickBeside(page);
  await app.press('Enter');
  await expect(focused).toHaveAccessibleName('Pause');
  await clickBeside(page);
  // The same key switches between pausing and playing, so the new name shows that Enter still
  // reached the button after the click.
  await app.press('Enter');
  await expect(focused).toHaveAccessibleName('Play');
  expect(await page.evaluate(() => (window as unknown as { menus: string[] }).menus)).toEqual([]);
});
