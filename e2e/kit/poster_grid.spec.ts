/*
 * Scrolls a long grid with a synthetic finger, then taps one of the posters that have come into
 * reach and expects its name to appear.
 */
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

test('a finger scrolls through 30,000 posters and opens one', async ({ page }) => {
  await page.goto('/?page=gallery&folder=lists&example=Posters');
  const posters = page.getByRole('button', { name: /^Film/ });
  await expect(posters.first().locator('img')).toBeVisible();
  const touch = await page.context().newCDPSession(page);
  // A negative distance scrolls down, towards higher numbers.
  await touch.send('Input.synthesizeScrollGesture', { x: 190, y: 600, yDistance: -6000, speed: 8000 });
  await expect(posters.first()).not.toHaveAccessibleName('Film 1');
  // So few buttons for 30,000 films show that posters far out of sight are not kept in the
  // document.
  expect(await posters.count()).toBeLessThan(20);

  // Selected by name, because the fifth poster changes while pictures load.
  const name = (await posters
    .filter({ has: page.locator('img') })
    .nth(4)
    .getAttribute('aria-label'))!;
  await page.getByRole('button', { name, exact: true }).tap();
  await expect(page.getByText(name, { exact: true })).toBeVisible();
});
