/*
 * Checks in wide windows, without touch, what a mouse needs: arrows and dragging for rows, the
 * wheel for lists, and player controls that appear on movement. The tests share one pointer per
 * page, so each step starts where the last one left it. The arrows are shown for the row under the
 * pointer, which is why pointing at an item comes before looking for them.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from '../support/signed_in.ts';

test.use({ viewport: { width: 1440, height: 900 }, hasTouch: false, isMobile: false });

const pointAt = async (element: Locator) => {
  // Hovering scrolls the element into view, so its box must be read afterwards. A box at x 100
  // that is 200 wide gives x 200, its middle.
  await element.hover();
  const { x, y, width, height } = (await element.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
};
/** The arrows carry no name, because keys and screen readers reach the items of a row themselves. */
const arrows = (page: Page) => page.locator('button[aria-hidden="true"]');

test('rows have arrows and can be dragged, icons have names, and keys scroll a page without a click', async ({
  page,
  app,
}) => {
  await app.open('Films');
  // Once both have their tiles, no row appears above them any more.
  const row = page.getByRole('region', { name: 'Platforms' });
  const first = row.getByRole('button', { name: /^Netflix/ });
  await expect(first).toBeVisible();
  await expect(
    page.getByRole('region', { name: 'Top 10 this week' }).getByRole('button').first(),
  ).toBeVisible();
  await page.keyboard.press('PageDown');
  await expect(row).toBeInViewport({ ratio: 0.5 });

  const { x, y } = await pointAt(first);
  await expect(arrows(page)).toHaveCount(1);
  // The click needs exactly one match. At the start of the row there is one arrow, which moves the
  // first tile out of view.
  await arrows(page).click();
  await expect(first).not.toBeInViewport();
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Five steps of 240 px make this a drag to the right, which pulls the row back to its start.
  await page.mouse.move(x + 1200, y, { steps: 5 });
  await page.mouse.up();
  await expect(first).toBeInViewport();
  // Releasing the button at the end of a drag must not count as a click that opens a tile.
  await expect(page.getByRole('button', { name: 'Share' })).toHaveCount(0);

  // The mouse reaches the arrow while the clicked film opens.
  const film = page.getByRole('region', { name: 'Top 10 this week' }).getByRole('button').first();
  const { x: filmX, y: filmY } = await pointAt(film);
  // The place is read before the click, because the arrow is expected to vanish once the film is
  // open.
  const arrow = (await arrows(page).boundingBox())!;
  await page.mouse.click(filmX, filmY);
  await page.mouse.move(arrow.x + arrow.width / 2, arrow.y + arrow.height / 2);
  await expect(page.getByRole('button', { name: 'Share' })).toBeVisible();
  await expect(arrows(page)).toHaveCount(0);
  await page.keyboard.press('Escape');

  await pointAt(page.getByRole('button', { name: 'Notifications' }));
  await expect(page.getByText('Notifications', { exact: true })).toBeVisible();
});

test('the channels scroll wherever the mouse rests in a very wide window', async ({ page, app }) => {
  await page.setViewportSize({ width: 2200, height: 900 });
  await app.open('TV');
  const first = page.getByText('Velrador Plus').first();
  await expect(first).toBeInViewport();
  // The mouse still rests on the bar with the tabs.
  await page.mouse.wheel(0, 1500);
  await expect(first).not.toBeInViewport();
  // This is 20 px from the right edge of the 2200 px window, beside the content rather than over
  // it.
  await page.mouse.move(2180, 500);
  await page.mouse.wheel(0, -1500);
  await expect(first).toBeInViewport();
});

test('in the player every channel, the volume and the way back are within reach', async ({ page, app }) => {
  await app.open('TV');
  await page.getByText('Velrador Plus').first().click();
  const controls = page.getByTestId('controls');
  const showControls = async () => {
    await page.mouse.move(700, 300);
    // The second move guarantees a change of position, even if the pointer already rested at the
    // first point.
    await page.mouse.move(710, 300);
    await expect(controls).not.toHaveAttribute('data-hidden');
  };
  await expect(page.locator('canvas')).toBeVisible();
  await showControls();
  await page.mouse.wheel(0, 400);
  await expect(page.getByRole('status').getByText('80%')).toBeVisible();

  await showControls();
  await controls.getByRole('button', { name: 'Channels' }).click();
  const second = controls.getByRole('button', { name: /Belragard One/ });
  await pointAt(second);
  // The controls stay under a resting mouse.
  await page.waitForTimeout(4500);
  await arrows(page).click();
  await expect(second).not.toBeInViewport();

  // The first Escape closes the channels and leaves the controls, the second leaves the player.
  await page.keyboard.press('Escape');
  await expect(controls.getByRole('button', { name: 'Channels' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(controls).toHaveCount(0);
});
