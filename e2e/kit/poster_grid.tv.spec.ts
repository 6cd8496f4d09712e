/*
 * Walks the gallery's grid and shelves with the arrow keys and checks which film has the focus
 * after each stretch. The numbers tell the place: the grid has six films in a row, so one row down
 * adds 6, and the second shelf starts at 1001.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--tv', '--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

const film = (page: Page, number: number) =>
  page.getByRole('button', { name: `Film ${number}`, exact: true });
const open = (page: Page, example: string) => page.goto(`/?page=gallery&folder=lists&example=${example}`);

test('the remote walks 30,000 posters, also to those that are not drawn yet, and long shelves keep their place', async ({
  page,
}) => {
  test.slow();
  await open(page, 'Posters');
  await expect(film(page, 1)).toBeFocused();
  await page.keyboard.press('ArrowLeft'); // the edge
  await expect(film(page, 1)).toBeFocused();
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('ArrowDown');
  await expect(film(page, 8)).toBeFocused();
  // Faster than the page scrolls.
  for (let row = 0; row < 60; row++) await page.keyboard.press('ArrowDown', { delay: 0 });
  // From Film 8, sixty rows lead to 8 + 60 × 6 = 368. A lower number would mean that key presses
  // were lost during scrolling.
  await expect(film(page, 368)).toBeFocused();
  await expect(film(page, 368)).toBeInViewport({ ratio: 1 });
  // The embedded provider draws its posters when they are asked for, which takes a busy machine a while.
  await expect(film(page, 368).locator('img')).toBeVisible();

  // After scrolling away with the mouse, the next arrow key scrolls back.
  await page.locator('div:has(> h1)').evaluate((grid) => grid.scrollTo(0, 500_000));
  // The scroll must have taken effect before the key is pressed. The step is still counted from
  // Film 368, so one row up is 362.
  await expect(film(page, 368)).not.toBeInViewport();
  await page.keyboard.press('ArrowUp');
  await expect(film(page, 362)).toBeFocused();
  await expect(film(page, 362)).toBeInViewport({ ratio: 1 });

  await open(page, 'Shelves');
  await expect(film(page, 1)).toBeFocused();
  for (let item = 0; item < 40; item++) await page.keyboard.press('ArrowRight');
  await expect(film(page, 41)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  // The second shelf has its own place and is entered at its start, not at the column of Film 41.
  await expect(film(page, 1001)).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(film(page, 41)).toBeFocused();
  await expect(film(page, 41)).toBeInViewport({ ratio: 1 });
});
