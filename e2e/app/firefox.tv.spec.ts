import { expectFocus, expectMovingPicture, test } from '../support/firefox.ts';

test('on a television in Firefox, all that has the focus can be seen', async ({ firefox: page }) => {
  await expectFocus(page, 'Watch');
  await page.keyboard.press('ArrowLeft');
  await expectFocus(page, 'Home');
  await page.keyboard.press('ArrowDown');
  await expectFocus(page, 'Live TV');
  await page.keyboard.press('Enter');
  await expectFocus(page, 'Channels');
  await page.keyboard.press('Enter');
  await expectMovingPicture(page);
  await page.keyboard.press('Escape');
  await expectFocus(page, 'Channels');
});
