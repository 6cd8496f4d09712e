import { expect, type Page } from '@playwright/test';

/** The bottom bar or the television's rail; pages have navigation elements of their own. */
export const navigationOf = (page: Page) => page.locator('nav:not([data-tab] nav)').first();

/** Opens a tab of the television layout by keys, unless it is open already. */
export async function openRailItem(page: Page, name: string) {
  const item = navigationOf(page).getByRole('button', { name });
  if (await item.getAttribute('aria-current')) return;
  // A page that has just opened may take the focus back from the rail, so each key
  // follows from where it is now.
  await expect(async () => {
    const key = await item.evaluate((wanted) => {
      const focused = document.activeElement!;
      if (focused === wanted) return null;
      if (!wanted.closest('nav')!.contains(focused)) return 'ArrowLeft';
      return wanted.getBoundingClientRect().top > focused.getBoundingClientRect().top
        ? 'ArrowDown'
        : 'ArrowUp';
    });
    if (key) await page.keyboard.press(key);
    await expect(item).toBeFocused({ timeout: 100 });
  }).toPass({ intervals: [0] });
  await page.keyboard.press('Enter');
}
