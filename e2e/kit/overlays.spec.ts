/*
 * Uses the overlays of the gallery by touch, Escape and the browser's Back. The test is cut into
 * steps, and each loads the folder anew, so that no overlay is left over from the step before. The
 * swipes go through the browser's debugging protocol, which lets the test set the path and the
 * timing of the finger.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();
const barrier = (page: Page) => page.getByTestId('barrier');

test('toasts, sheets and dialogs, touched, swiped and left with Back', async ({ page }) => {
  const step = (name: string, run: () => Promise<void>) =>
    test.step(name, async () => {
      await page.goto('/?page=gallery&folder=overlays');
      await run();
    });
  await step('the action of a toast closes it and runs', async () => {
    await press(page, 'With an action');
    await press(page, 'Restart');
    await expect(page.getByText('Restarted')).toBeVisible();
    await expect(page.getByText('A new version is ready')).toBeHidden();
  });

  await step('snack bars wait for each other and can be swiped away', async () => {
    await press(page, 'Plain');
    // Both bars are asked for in quick succession. "Saved" must still be seen, and must be gone
    // once "No connection" has had its turn.
    await press(page, 'Red');
    await expect(page.getByText('Saved')).toBeVisible();
    await expect(page.getByText('No connection')).toBeVisible();
    await expect(page.getByText('Saved')).toBeHidden();
    await press(page, 'Undo');
    const bar = page.getByRole('status').filter({ hasText: 'Night Train' });
    // swipe() measures the bar once, so the earlier bar must have left and this one must be drawn
    // before it starts.
    await expect(page.getByText('No connection')).toBeHidden();
    await expect(bar).toBeVisible();
    await swipe(page, bar, 200, 0);
    await expect(bar).toBeHidden();
  });

  await step('a sheet gives back what was chosen, and nothing when it is dismissed', async () => {
    const sheet = page.getByRole('dialog');
    // Role locators skip what is hidden from assistive technology, as a page may be while a sheet
    // lies over it; includeHidden finds the answer all the same.
    const answer = page
      .getByRole('region', { name: 'showAdaptiveSheet' })
      .getByRole('status', { includeHidden: true });
    const open = async () => {
      await press(page, 'Sheet');
      // A ratio of 1 means that the whole sheet is on the screen, so the next touch does not meet
      // it halfway in.
      await expect(sheet).toBeInViewport({ ratio: 1 });
    };
    // A double tap must open only one sheet.
    const button = page.getByRole('button', { name: 'Sheet', exact: true });
    await button.tap({ trial: true }); // until it rests in view
    const { x, y, width, height } = (await button.boundingBox())!;
    // These taps go to bare coordinates. A locator's tap would wait until the button can be
    // reached, which a sheet above it prevents, so the second tap would not follow at once.
    const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
    await Promise.all([tap(), tap()]);
    await expect(sheet).toBeInViewport({ ratio: 1 });
    await press(page, 'Full HD');
    await expect(answer).toHaveText('Full HD');
    await expect(sheet).toHaveCount(0);

    // After each way of dismissing, the sheet is opened again and "SD" chosen, which shows that
    // the dismissal has left nothing behind. It also changes the answer, so the next "Dismissed"
    // has to be a new one.
    for (const dismiss of [
      () => barrier(page).tap({ position: { x: 20, y: 20 } }),
      () => page.goBack(),
      () => swipe(page, page.getByText('Choose a version'), 0, 300),
    ]) {
      await open();
      await dismiss();
      await expect(sheet).toHaveCount(0);
      await expect(answer).toHaveText('Dismissed');
      await open();
      await press(page, 'SD');
      await expect(answer).toHaveText('SD');
      await expect(sheet).toHaveCount(0);
    }

    await open();
    // A pull of 40 pixels is too short to dismiss the sheet, while the 300 pixels above were
    // enough.
    await swipe(page, page.getByText('Choose a version'), 0, 40);
    await expect(sheet).toBeInViewport({ ratio: 1 });
  });

  await step('confirms only with the confirm button', async () => {
    // The expected answers alternate, so the text of one round cannot pass for that of the next.
    for (const [close, answer] of [
      [() => press(page, 'Delete'), 'Deleted'],
      [() => press(page, 'Cancel'), 'Kept'],
      [() => press(page, 'Delete'), 'Deleted'],
      [() => page.waitForTimeout(300).then(() => barrier(page).tap({ position: { x: 20, y: 20 } })), 'Kept'],
      [() => press(page, 'Delete'), 'Deleted'],
      [() => page.keyboard.press('Escape'), 'Kept'],
    ] as const) {
      await press(page, 'Ask');
      await close();
      await expect(page.getByText(answer, { exact: true })).toBeVisible();
      await expect(page.getByRole('dialog')).toHaveCount(0);
    }
  });

  await step('nothing but its owner closes a blocking dialog', async () => {
    await press(page, 'Run for a while');
    const text = page.getByText('Deleting the playlist…');
    await expect(text).toBeVisible();
    await barrier(page).tap({ position: { x: 20, y: 20 } });
    await page.keyboard.press('Escape');
    await page.goBack();
    // Longer than a dialog takes to leave.
    await page.waitForTimeout(400);
    await expect(text).toBeVisible();
    // The example ends its work on this key, so the dialog goes without being touched itself.
    await page.keyboard.press('e');
    await expect(text).toBeHidden();
  });

  await step('a button that was touched has no ring after something was typed above it', async () => {
    await press(page, 'Rename');
    await page.getByRole('textbox', { name: 'Name' }).fill('Kitchen');
    await page.keyboard.press('Escape');
    const button = page.getByRole('button', { name: 'Rename', exact: true });
    await expect(button).toBeFocused();
    // Browsers may show :focus-visible when the last input came from a keyboard. The Escape above
    // is such an input, although the button itself was tapped.
    expect(await button.evaluate((element) => element.matches(':focus-visible'))).toBe(false);
  });
});

/** Swipes with real touch events. */
async function swipe(page: Page, element: Locator, x: number, y: number) {
  const box = (await element.boundingBox())!;
  const start = { x: box.x + 30, y: box.y + box.height / 2 };
  const input = await page.context().newCDPSession(page);
  // share is the part of the way already covered: with x = 200, the fifth of ten moves lies 100
  // pixels to the right of the start. The end of a touch must carry no points, since no finger is
  // left.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', share: number) =>
    input.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: start.x + x * share, y: start.y + y * share }],
    });
  await touch('touchStart', 0);
  for (let step = 1; step <= 10; step++) {
    await touch('touchMove', step / 10);
    await page.waitForTimeout(16);
  }
  // Resting before the finger lifts takes the speed out of the swipe, so that its length decides
  // and a short pull is not taken for a flick.
  await page.waitForTimeout(100);
  await touch('touchEnd', 1);
}
