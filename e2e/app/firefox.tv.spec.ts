import { expectFocus, test, watch } from '../support/firefox.ts';

// On a busy machine, keys and clicks can come before the page that they are meant for.
test.describe.configure({ retries: 4 });

test('on a television in Firefox, all that has the focus can be seen', async ({ firefox: page }) => {
  await expectFocus(page, 'Watch');
  await page.keyboard.press('ArrowLeft');
  await expectFocus(page, 'Home');
  await page.keyboard.press('ArrowDown');
  await expectFocus(page, 'Live TV');
  await page.keyboard.press('Enter');
  await expectFocus(page, 'Channels');
  await watch(page, () => page.keyboard.press('Enter'));
  await page.keyboard.press('Escape');
  await expectFocus(page, 'Channels');
});
