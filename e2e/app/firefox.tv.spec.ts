import { expect, expectFocus, expectPicture, test } from '../support/firefox.ts';

test('on a television in Firefox, all that has the focus can be seen', async ({ firefox: page }) => {
  await expectFocus(page, 'Watch');
  await page.keyboard.press('ArrowLeft');
  await expectFocus(page, 'Home');
  await page.keyboard.press('ArrowDown');
  await expectFocus(page, 'Live TV');
  await page.keyboard.press('Enter');
  await expectFocus(page, 'Channels');
  // The list has the focus before it has its channels.
  await expect.poll(async () => !!(await page.$(':focus [data-highlighted]'))).toBe(true);
  await page.keyboard.press('Enter');
  await expectPicture(page);
  // Back leaves the player only while its controls are shown, and these hide by themselves.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Escape');
  await expectFocus(page, 'Channels');
});
