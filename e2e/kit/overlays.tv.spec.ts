import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--tv', '--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

test('closed with Back, a dialog gives the focus back; OK held down does not answer it', async ({ page }) => {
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
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect(cancel).toBeFocused();
});

test('a remote reaches the action of a toast and goes back to where it was', async ({ page }) => {
  await page.goto('/?page=gallery&folder=overlays');
  const opener = page.getByRole('button', { name: 'With an action' });
  await opener.focus();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Restart' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Restarted')).toBeVisible();
  await expect(opener).toBeFocused();
});
