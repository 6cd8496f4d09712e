/*
 * Drives examples of the gallery by keyboard on a host started with --tv, and follows the element
 * that has the focus. Each test begins with open, which waits until something visible is focused,
 * so that the first key press has a target.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--tv', '--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

async function open(page: Page, folder: string, example: string) {
  // URLSearchParams encodes the names, so spaces are allowed: "While a page loads" becomes
  // While+a+page+loads.
  await page.goto(`/?${new URLSearchParams({ page: 'gallery', folder, example })}`);
  await expect(page.locator(':focus')).toBeVisible();
}
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};

test('three lists are walked by keys alone; dialogs, long presses and removed cards keep the focus', async ({
  page,
}) => {
  await open(page, 'focus', 'TvFocusList');
  const focused = page.locator(':focus');
  const told = page.locator('output');
  await expect(focused).toHaveText('Film 1');
  // Two steps to the right lead from Film 1 to Film 3; the other keys go down through the second
  // list into the third. Going up twice must end at Film 3 again, not at Film 1, because a list
  // keeps its place.
  await press(page, 'ArrowRight', 'ArrowRight', 'ArrowDown', 'ArrowRight', 'ArrowDown');
  await expect(focused).toHaveText('Person 1');
  await press(page, 'ArrowUp', 'ArrowUp');
  await expect(focused).toHaveText('Film 3');

  await press(page, 'Enter');
  await expect(focused).toContainText('Watch');
  await press(page, 'Escape');
  await expect(focused).toHaveText('Film 3');
  await expect(told).toHaveText('opened Film 3 · closed');

  await page.keyboard.down('Enter');
  // Further downs without an up count as repeats, so all six are one long press. It must remove
  // the film without opening it as well.
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect(told).toHaveText('opened Film 3 · closed · removed Film 3');
  await expect(focused).toHaveText('Film 4');
  await press(page, 'ArrowRight');
  await expect(focused).toHaveText('Film 5');
});

test('text is written with arrows and OK, or on a real keyboard', async ({ page }) => {
  await open(page, 'input', 'TvTextInput');
  const field = page.getByRole('textbox').first();
  const keyboard = page.locator('[data-keyboard]');
  await press(page, 'Enter');
  await expect(keyboard).toBeVisible();
  await press(page, 'ArrowDown', 'Enter', 'ArrowRight', 'Enter');
  await expect(field).toHaveValue('as');
  await press(page, 'Escape');
  await expect(keyboard).toHaveCount(0);
  await expect(field).toBeFocused();

  await press(page, 'Enter');
  await expect(keyboard).toBeVisible();
  // Escape kept the "as" from above, so typing "ia" makes "asia", and the drawn keyboard gives way
  // to the real one.
  await page.keyboard.type('ia');
  await expect(keyboard).toHaveCount(0);
  await press(page, 'Enter', 'ArrowUp', 'ArrowDown');
  await expect(page.locator(':focus')).toHaveText('Results for asia');
  // Arrow keys focus the frame, never the input inside it.
  await press(page, 'ArrowUp');
  await expect(page.locator(':focus')).toHaveRole('button');
});

test('a page that loads keeps the focus for what comes', async ({ page }) => {
  await open(page, 'focus', 'While a page loads');
  await press(page, 'Enter');
  await expect(page.getByText('Loading …')).toBeVisible();
  // The arrow is pressed while the page still loads; the focus must nevertheless end on the button
  // "Load again".
  await press(page, 'ArrowDown');
  await expect(page.locator(':focus')).toHaveText('Load again');
});
