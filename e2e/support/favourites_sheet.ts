import { expect, type Page } from '@playwright/test';

/** Opens the sheet in which favourites are added, at one of its tabs. */
export async function openFavouritesSheet(page: Page, tabName: string) {
  await page.getByRole('button', { name: 'Add a favourite' }).first().click();
  const tab = page.getByRole('tab', { name: tabName });
  // A sheet ignores a tap that follows quickly on the one that opened it.
  await expect(async () => {
    await tab.click();
    await expect(tab).toHaveAttribute('aria-selected', 'true', { timeout: 500 });
  }).toPass();
}
