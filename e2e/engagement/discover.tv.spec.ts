import { expect, test } from '../support/signed_in.ts';

test('Back returns to "Discover" from the place of a feature, and only once', async ({ page, app }) => {
  await app.open('Settings');
  const focused = page.locator(':focus');
  const section = page.getByRole('button', { name: 'Discover' });
  while (!(await section.evaluate((tile) => tile === document.activeElement))) await app.press('ArrowDown');
  await app.press('Enter');
  const feature = /Trending/;
  while (!feature.test((await focused.textContent()) ?? '')) await app.press('ArrowDown');

  await app.press('Enter');
  await expect(page.locator('[data-tab="home"]:not([inert])')).toBeVisible();
  await app.press('Escape');
  await expect(focused).toHaveText(feature);
  // A section of the settings leads back as well.
  while (!/quality/i.test((await focused.textContent()) ?? '')) await app.press('ArrowDown');
  await app.press('Enter');
  await expect(page.locator('[data-section="playback"]')).toBeVisible();
  await app.press('Escape');
  await expect(focused).toHaveText(/quality/i);

  // Not from a section that the viewer has chosen since.
  await app.press('Enter');
  await expect(page.locator('[data-section="playback"]')).toBeVisible();
  await app.press('ArrowLeft', 'ArrowDown', 'ArrowRight');
  await expect(page.locator('[data-section="playback"]')).toBeHidden();
  const chosen = await page.locator('[data-section]').getAttribute('data-section');
  await app.press('Escape', 'Escape');
  await expect(page.locator(`[data-section="${chosen}"]`)).toBeVisible();
  await expect(page.locator('nav :focus')).toBeVisible();
});
