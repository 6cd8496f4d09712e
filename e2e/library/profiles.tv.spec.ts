/*
 * Walks one TV session through the profile picker by key presses, with the API used to create the
 * profiles beforehand and to store a favourite in the middle. Each press starts from where the
 * last one left the focus, so every expectation on `focused` also waits until the screen is ready
 * for the next key. The order counts: Kid is picked at the start so that its later deletion hits
 * the active profile, and Guest is renamed to Robin before its favourite is looked for.
 */
import { expect, test } from '../support/signed_in.ts';

test('by keys: rename a profile, delete the active one, pick the next and see its favourites', async ({
  page,
  app,
  host,
}) => {
  const focused = page.locator(':focus');
  const dialog = page.getByRole('dialog');
  await app.call('POST /profiles', { name: 'Kid', avatarId: 'cleo' });
  const { data: guest } = await app.call('POST /profiles', { name: 'Guest' });

  async function openPicker() {
    await host.openLink('korvello://settings/language');
    await expect(focused).toContainText('Switch profile');
    await app.press('Enter');
    await expect(focused).toHaveAccessibleName('Main');
  }
  // A second `down` without an `up` in between reaches the page as a key repeat, which is how a
  // held OK key looks.
  async function holdOk() {
    await page.keyboard.down('Enter');
    await expect(focused).toHaveText('Rename');
    // Neither the repeats nor the release of the held key may press the menu that it opened.
    await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
    await expect(focused).toHaveText('Rename');
  }

  // A new device asks who is watching.
  await page.goto('/');
  await expect(focused).toHaveAccessibleName('Main');
  await app.press('ArrowRight', 'Enter');
  await expect(page.getByRole('navigation').first()).toBeVisible();
  await expect(page.getByRole('progressbar')).toHaveCount(0);

  await openPicker();
  await app.press('Escape');
  await expect(focused).toContainText('Switch profile');
  // Discover leads to the picker as well.
  await app.press('ArrowLeft', 'ArrowDown', 'ArrowDown', 'ArrowDown');
  await expect(focused).toContainText('Discover');
  await app.press('ArrowRight');
  await expect(focused).toContainText('Now in Portuguese');
  await app.press('ArrowDown');
  await expect(focused).toContainText('Profiles');
  await app.press('Enter');
  await expect(focused).toHaveAccessibleName('Main');
  await app.press('Escape');
  await expect(focused).toContainText('Profiles');
  await openPicker();
  // The profiles stand in the order of their creation, Main, Kid, Guest, so two steps from Main
  // reach Guest.
  await app.press('ArrowRight', 'ArrowRight');
  await holdOk();
  await app.press('Enter');
  await expect(dialog.getByRole('textbox')).toBeFocused();
  await dialog.getByRole('textbox').fill(' Robin ');
  await app.press('ArrowDown');
  await expect(focused).toHaveText('Rename');
  await app.press('Enter');
  await expect(focused).toHaveAccessibleName('Robin');

  await app.press('ArrowLeft');
  await holdOk();
  await app.press('ArrowDown', 'ArrowDown', 'Enter');
  await expect(focused).toHaveText('Cancel');
  // The question opens on Cancel, so a stray Enter deletes nothing and the deletion needs a step
  // to the right.
  await app.press('ArrowRight', 'Enter');
  await expect(page.getByRole('button', { name: 'Kid' })).toHaveCount(0);

  // The favourite is stored under the id that Guest got at its creation; finding it under Robin
  // later shows that a rename keeps the id.
  await app.call(
    'POST /player/live/favorites',
    { channelName: 'Velrador Plus' },
    { 'X-Profile-Id': guest.id },
  );
  // Where the focus lands after the deletion is left open. Each attempt reads the name afresh and
  // takes one step, to the right from Main and otherwise to the left, until Robin has it.
  await expect(async () => {
    const name = await focused.getAttribute('aria-label');
    if (name !== 'Robin') await app.press(name === 'Main' ? 'ArrowRight' : 'ArrowLeft');
    await expect(focused).toHaveAccessibleName('Robin', { timeout: 500 });
  }).toPass();
  await app.press('Enter');
  await expect(page.getByRole('navigation').first()).toBeVisible();
  await app.openTab('Live TV');
  await expect(page.getByRole('button', { name: 'Categories' })).toContainText(/Favourites\s*1/);
});
