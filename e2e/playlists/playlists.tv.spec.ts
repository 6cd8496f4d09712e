/*
 * Goes through sign-in, adding, switching, renaming and deleting playlists with nothing but keys.
 * There is one long path: each step starts from the element the last one left in focus, so the
 * expectations on `focused` both check the page and make sure that the next key lands in the right
 * place. Text is entered on the on-screen keyboard through `writeOnScreen` as well as with real
 * keys.
 */
import type { Page } from '@playwright/test';
import { hold, press } from '../support/by_keys.ts';
import { expect, test } from '../support/new_device.ts';
import { navigationOf, openRailItem } from '../support/rail.ts';
import { finishSetUpByKeys } from '../support/set_up.ts';

/** Types on the on-screen keyboard with the arrow keys and OK. */
async function writeOnScreen(page: Page, text: string) {
  // The field to be filled must already have focus, since Enter opens the keyboard for it.
  await press(page, 'Enter');
  const keyboard = page.locator('[data-keyboard]');
  await expect(keyboard).toBeVisible();
  // The last entry is not a letter but the key that accepts the text and closes the keyboard.
  for (const wanted of [...text, 'submit']) {
    const way = await keyboard.evaluate((element, key) => {
      const rows = [...element.children].map((row) => [...row.children] as HTMLElement[]);
      // Finds a key's row and its column within that row. A character the keyboard does not have
      // gives row -1, and the lookup then throws instead of sending the mark astray.
      const placeOf = (isIt: (button: HTMLElement) => boolean) => {
        const row = rows.findIndex((keys) => keys.some(isIt));
        return { row, column: rows[row]!.findIndex(isIt) };
      };
      const marked = placeOf(({ dataset }) => dataset.marked !== undefined);
      const target = placeOf(({ dataset, textContent }) =>
        key === 'submit' ? dataset.kind === key : textContent === key,
      );
      // The row is a distance and the column a fixed place: from row 0 to row 2 `down` is 2, and a
      // negative number means up. The column is compared only after the rows are crossed, since
      // that may shift the mark.
      return { down: target.row - marked.row, target: target.column };
    }, wanted);
    for (let step = 0; step < Math.abs(way.down); step++)
      await press(page, way.down > 0 ? 'ArrowDown' : 'ArrowUp');
    const column = () =>
      keyboard.evaluate((element) => {
        const marked = element.querySelector('[data-marked]')!;
        return [...marked.parentElement!.children].indexOf(marked);
      });
    // Goes only to the right, so a key on the left is reached by running over the end of the row.
    // The place is read again after each press.
    while ((await column()) !== way.target) await press(page, 'ArrowRight');
    await press(page, 'Enter');
  }
  await expect(keyboard).toHaveCount(0);
}

test('playlists are added, switched, renamed and deleted with the remote alone', async ({ page, host }) => {
  const account = JSON.stringify({ email: 'ada@example.org', password: 'correct horse' });
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body: account });
  // Parsed as a URL so that its host and port can be typed without the protocol.
  const provider = new URL(await (await fetch(`${host.services}/weather/provider`)).text());
  await page.goto(host.address);
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('Create account');
  await press(page, 'ArrowRight');
  await page.keyboard.type('ada@example.org');
  await press(page, 'Enter');
  await page.keyboard.type('correct horse');
  await press(page, 'Enter', 'Enter');

  await expect(focused).toHaveText('A link (M3U)');
  await press(page, 'ArrowRight', 'Enter', 'ArrowDown', 'ArrowDown');
  await expect(focused).toHaveAccessibleName('Server address');
  await writeOnScreen(page, provider.host);
  await expect(focused).toHaveAccessibleName('User name');
  await writeOnScreen(page, 'demo');
  // One letter off, so the refusal can be mended below with a Backspace and an `o`.
  await writeOnScreen(page, 'demi');
  await expect(focused).toHaveAccessibleName('Check and add');
  await press(page, 'Enter');
  await expect(page.getByRole('alert')).toContainText('refuses this user name or password');
  await press(page, 'ArrowUp');
  await expect(focused).toHaveAccessibleName('Password');
  // A real keyboard works as well.
  await press(page, 'End', 'Backspace');
  await page.keyboard.type('o');
  // "Later" is nearer, but would leave the step.
  await press(page, 'ArrowDown', 'Enter');
  await finishSetUpByKeys(page);

  await expect(navigationOf(page)).toBeVisible();
  await openRailItem(page, 'Settings');
  await expect(focused).toHaveText('My playlists');
  await press(page, 'Enter');
  await expect(focused).toContainText('My playlist');
  await expect(focused).toContainText('films');

  await press(page, 'ArrowDown');
  await expect(focused).toHaveText('Add a playlist');
  await press(page, 'Enter');
  await expect(focused).toHaveText('A link (M3U)');
  await press(page, 'ArrowDown', 'ArrowDown');
  await page.keyboard.type(`${provider.host}/get.php?username=single&password=single`);
  await press(page, 'Enter', 'Enter');
  await expect(focused).toHaveText('Add a playlist');
  // Leaves out the entry `My playlists`, which begins with the same words.
  const cards = page.getByRole('button').filter({ hasText: /My playlist(?!s)/ });
  // The playlist in use stands first, and the one just added is in use.
  await expect(cards.first()).toContainText('My playlist 2');

  await press(page, 'ArrowUp', 'ArrowDown');
  // The name of the second playlist begins the same way, so it has to be ruled out.
  await expect(focused).toHaveText(/^My playlist(?! 2)/);
  await press(page, 'Enter');
  await expect(cards.first()).toHaveText(/^My playlist(?! 2)/);
  await expect(page.getByText('Switching…')).toHaveCount(0);
  // The cards change places in the switch, and focus must stay with the chosen card.
  await expect(focused).toHaveText(/^My playlist(?! 2)/);

  await hold(page, 'Enter');
  await expect(focused).toHaveText('Rename');
  await press(page, 'ArrowDown', 'ArrowDown', 'Enter');
  await expect(page.getByText('The active playlist cannot be deleted here')).toBeVisible();

  await press(page, 'ArrowDown');
  await expect(focused).toContainText('My playlist 2');
  await hold(page, 'Enter');
  // The menu of a playlist that is not in use has one more entry above `Rename`. So `Rename` is
  // one step down here, and the deletion below takes three steps where the active playlist took
  // two.
  await press(page, 'ArrowDown', 'Enter');
  await expect(focused).toHaveAccessibleName('Name');
  // Takes off the 2 and moves on to the button. Going back up and typing `B` then shows that the
  // field kept its text while focus was elsewhere.
  await press(page, 'End', 'Backspace', 'Enter');
  await expect(focused).toHaveText('Rename');
  await press(page, 'ArrowUp');
  await page.keyboard.type('B');
  await press(page, 'Enter', 'Enter');
  await expect(page.getByText('Playlist renamed')).toBeVisible();
  await expect(focused).toContainText('My playlist B');

  await hold(page, 'Enter');
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter');
  // Focus starts on the harmless answer, so one more Enter deletes nothing.
  await expect(focused).toHaveText('Cancel');
  await press(page, 'ArrowRight', 'Enter');
  await expect(page.getByText('Playlist deleted')).toBeVisible();
  await expect(cards).toHaveCount(1);
  await expect(focused).toContainText('My playlist');
});
