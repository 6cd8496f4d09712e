/*
 * Visits each folder that the gallery's navigation links to, and requires a drawn section, no
 * running animation under reduced motion, and no uncaught error along the way.
 */
import { expect, test } from '../support/test.ts';

test.use({ hostOptions: { args: ['--environment', 'development'] } });

test('the whole gallery is drawn, and stands still for who wants that', async ({ page }) => {
  test.slow();
  const errors: unknown[] = [];
  // The listener outlives each goto, so the errors of all folders add up until the end.
  page.on('pageerror', (error) => errors.push(error));
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.goto('/?page=gallery');
  // allTextContents() does not wait, so a link must be there before the names are read.
  await expect(page.getByRole('navigation').getByRole('link').first()).toBeVisible();
  const folders = await page.getByRole('navigation').getByRole('link').allTextContents();
  // With an empty list the loop would pass without visiting anything.
  expect(folders.length).toBeGreaterThan(10);
  for (const folder of folders) {
    await page.goto(`/?page=gallery&folder=${folder}`);
    await expect(page.getByRole('main').locator('section').first()).toBeVisible();
    // Finds animations that run with motion turned off. Progress indicators are allowed.
    await expect
      .poll(() =>
        page.evaluate(() =>
          document
            .getAnimations()
            .map(({ effect }) => (effect as KeyframeEffect).target)
            .filter((target) => !target?.closest('[data-moves]'))
            .map((target) => target?.outerHTML.slice(0, 200)),
        ),
      )
      .toEqual([]);
  }
  expect(errors).toEqual([]);
});
