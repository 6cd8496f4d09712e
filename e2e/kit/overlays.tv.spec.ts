/*
 * Follows the focus on a host started with --tv: into a dialog or a toast's action when it opens,
 * and back to the button that opened it when it closes.
 */
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--tv', '--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

test("a dialog gives the focus back, is not answered by OK held down, and a toast's action is reached", async ({
  page,
}) => {
  await page.goto('/?page=gallery&folder=overlays');
  const ask = page.getByRole('button', { name: 'Ask' });
  await ask.focus();
  await page.keyboard.press('Enter');
  const cancel = page.getByRole('button', { name: 'Cancel' });
  await expect(cancel).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(ask).toBeFocused();
  await expect(cancel).toHaveCount(0);

  await page.keyboard.down('Enter');
  await expect(cancel).toBeFocused();
  // The first down has opened the dialog and moved the focus to Cancel. The repeats and the final
  // up therefore arrive at Cancel, which must not take them for an answer.
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect(cancel).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(cancel).toHaveCount(0);

  const opener = page.getByRole('button', { name: 'With an action' });
  await opener.focus();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Restart' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Restarted')).toBeVisible();
  await expect(opener).toBeFocused();
});
