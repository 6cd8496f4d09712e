/*
 * Signs up, adds a playlist, picks a channel and returns to the list, sending nothing but key
 * presses. The locator for the focus is evaluated anew at each use, so it follows the focus from
 * page to page. The steps build on each other: the account opens the way to the playlist, and the
 * playlist fills the channel list.
 */
import { addFirstPlaylist, press } from '../support/by_keys.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/new_device.ts';

test.use({ contextOptions: { reducedMotion: 'no-preference' } });

/** The whole journey from a fresh installation to watching television, using only the remote. */
test('from a fresh start to a playing channel, and back, by keys', async ({ page, host }) => {
  const focused = page.locator(':focus');
  const screenshot = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });
  const write = async (field: string, text: string) => {
    // Typed text goes to whatever has the focus, so typing must wait until Enter in the previous
    // field has moved it here.
    await expect(focused).toHaveAccessibleName(field);
    await page.keyboard.type(text);
    await press(page, 'Enter');
  };
  const walkTo = async (name: string, key: string) => {
    // The text must match exactly. If no element on the way has it, the loop runs until the test
    // times out.
    while ((await focused.textContent()) !== name) await press(page, key);
  };

  await page.goto(host.address);
  await expect(focused).toHaveText('Create account');
  await press(page, 'Enter');
  await write('E-mail address', 'ada@example.org');
  await write('Password', 'Correct horse 1!');
  await write('Password again', 'Correct horse 1!');
  await write('Name', 'Ada');
  await press(page, 'Enter');
  await screenshot('account');
  await walkTo('Create my account', 'ArrowDown');
  await press(page, 'Enter');

  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  await addFirstPlaylist(page, `${provider}/get.php?username=demo&password=demo`);
  const channel = page.locator(':focus [data-highlighted]');
  await expect(channel).toHaveAttribute('data-row', '0');
  await press(page, 'ArrowDown', 'ArrowDown');
  await expect(channel).toHaveAttribute('data-row', '2');
  await screenshot('channels');
  await press(page, 'Enter');
  await expectMovingPicture(page);
  await screenshot('watching');

  // Once the controls have faded, the first Back only brings them up again.
  const coveredList = page.locator('[inert] [data-tab="liveTv"]');
  await expect(async () => {
    // Escape is sent while the player still covers the list, and not again once the list is free,
    // as it would then leave the list itself.
    if ((await coveredList.count()) > 0) await press(page, 'Escape');
    await expect(coveredList).toHaveCount(0, { timeout: 1000 });
  }).toPass({ intervals: [0] });
  await expect(page.locator('canvas')).toHaveCount(0);
  // Row 2, reached above from row 0 by two presses, must still be highlighted after the player has
  // closed.
  await expect(channel).toHaveAttribute('data-row', '2');
  await screenshot('back');
});
