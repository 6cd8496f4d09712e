import { expect, type Page } from '@playwright/test';
import { signInToWatch } from './film_page.ts';

export const focused = (page: Page) => page.locator(':focus');

/** Signs in and lifts the guard against double presses, so that tests need not pause between two OKs. */
export async function startWithRemote(...given: Parameters<typeof signInToWatch>) {
  await signInToWatch(...given);
  await given[0].evaluate(() => {
    watch.services.pressGuard.accept = () => true;
    // A skip button would take the keys whenever the bar hides.
    watch.services.introSegments.fetchIntroSegments = async () => [];
  });
}

/** Presses a key until the element with this text has the focus. */
export const moveTo = (page: Page, key: string, text: string | RegExp) =>
  expect(async () => {
    const target = focused(page).filter({ hasText: text });
    if (await target.count()) return;
    const left = await focused(page).elementHandle();
    await page.keyboard.press(key);
    await page.waitForFunction((element) => document.activeElement !== element, left, { timeout: 1000 });
    await expect(target).toHaveCount(1, { timeout: 1 });
  }).toPass({ intervals: [0] });

/** Opens a panel from the options row. The bar hides by itself, on a busy machine even between two keys. */
export async function openOption(page: Page, name: string) {
  await expect(async () => {
    if (await page.getByRole('dialog').isVisible()) return;
    if ((await page.getByTestId('controls').getAttribute('inert')) !== null)
      await page.keyboard.press('ContextMenu');
    await page.getByRole('button', { name }).focus({ timeout: 1000 });
    await expect(focused(page).filter({ hasText: name })).toHaveCount(1, { timeout: 1000 });
    // A locator's press can time out between key down and key up, and every later OK
    // would then count as a repeat.
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeVisible({ timeout: 1000 });
  }).toPass();
}
