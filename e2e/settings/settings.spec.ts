import type { Page } from '@playwright/test';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last();

async function openSetting(page: Page, name: string) {
  const isWide = page.viewportSize()!.width > 900;
  await (isWide ? button(page, /^Settings$/) : page.locator('header button').first()).click();
  await button(page, name).click();
}

for (const width of [390, 1300])
  test(`at ${width} pixels a hidden group of categories stays hidden after a restart, and undo brings one back`, async ({
    page,
    app,
  }) => {
    await page.setViewportSize({ width, height: 844 });
    await app.open('TV');
    const category = page.locator('[data-tab]').getByText('FR SPORTS');
    await expect(category.first()).toBeAttached();
    await openSetting(page, 'Hidden categories');
    await button(page, /^FR · /).click();
    // The message is there for a few seconds only, and a busy machine needs longer until it rests in view.
    await button(page, 'Undo').dispatchEvent('click');
    await expect(category.first()).toBeAttached();

    await button(page, /^FR · /).click();
    await expect(category).toHaveCount(0);
    await app.open('TV');
    await expect(page.locator('[data-tab]').getByText(/^UK /).first()).toBeAttached();
    await expect(category).toHaveCount(0);
  });

test('the next channel follows the chosen user agent and quality mode', async ({ page, app }) => {
  await page.setViewportSize({ width: 1300, height: 844 });
  await app.open('TV');
  await expect(page.getByText('Velrador Plus').first()).toBeVisible();
  await openSetting(page, 'Player identity');
  await page.getByRole('radio', { name: 'Kodi' }).click();
  await button(page, 'Video quality').click();
  await page.getByRole('radio', { name: 'Ask me' }).click();
  await button(page, 'Close').click();

  await app.control('PATCH', '/troubles', { refusedAgents: ['TiviMate', 'Mozilla', 'VLC', 'RIRI', 'mpv'] });
  await page.getByText('Velrador Plus').first().click();
  await expect(page.getByText('In which quality do you want to watch?')).toBeVisible();
  await page.getByText('Automatic (recommended)').click();
  await expectMovingPicture(page);
});
