/*
 * Drives the television shell in a browser with key presses alone and reads the outcome mostly
 * from whichever element has the focus. The page is built before the test starts. Each step begins
 * at the focus that the previous one left, so the order of the presses matters.
 */
import type { Page } from '@playwright/test';
import { buildPage } from './build_page.ts';
import { expect, test } from './test.ts';

test.beforeAll(() => buildPage('e2e/tv_page'));

async function openShell(page: Page) {
  await page.goto('/tv_page/index.html');
  // The page's script sets this global, so no key is pressed before that script has run this far.
  await page.waitForFunction(() => 'tvShell' in globalThis);
}
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};

test('each page keeps its focus; Back opens the rail, leads home and ends the application', async ({
  page,
}) => {
  await openShell(page);
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('Home 0.0');
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowRight', 'ArrowRight');
  await expect(focused).toHaveText('Home 2.2');

  // The rail has the page that is shown, and labels only while it is open.
  await press(page, 'ArrowLeft', 'ArrowLeft', 'ArrowLeft');
  // Two presses went from column 2 to column 0, and the third crossed into the rail.
  await expect(focused).toHaveText('Home');
  await press(page, 'ArrowDown', 'Enter');
  await expect(focused).toHaveText('Live 0.0');
  await press(page, 'ArrowDown', 'ArrowRight', 'Enter');
  await expect(page.getByRole('heading', { name: 'Live, pressed 1' })).toBeVisible();

  // A page that still loads keeps the focus, and hands it on to what comes.
  await press(page, 'Escape', 'ArrowDown', 'Enter');
  await expect(page.getByText('Films loads')).toBeVisible();
  await expect(page.getByRole('navigation').locator(':focus')).toHaveCount(0);
  await expect(focused).toHaveText('Films 0.0');

  await press(page, 'Escape', 'ArrowUp', 'Enter');
  await expect(focused).toHaveText('Live 1.1');
  await expect(page.getByRole('heading', { name: 'Live, pressed 1' })).toBeVisible();
  await press(page, 'Escape', 'ArrowRight');
  // Leaving the rail without choosing an entry returns to the same cell.
  await expect(focused).toHaveText('Live 1.1');

  await press(page, 'Escape');
  await expect(focused).toHaveText('Live TV');
  await press(page, 'Escape');
  // Row 2 with column 0 is where the focus stood when the rail was first opened from Home.
  await expect(focused).toHaveText('Home 2.0');
  expect(await page.evaluate(() => tvShell.quits)).toBe(0);
  await press(page, 'Escape');
  expect(await page.evaluate(() => tvShell.quits)).toBe(1);
});
