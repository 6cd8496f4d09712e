import { expect, type Page } from '@playwright/test';
import { conditionMs } from '../../scripts/patience.mjs';

/** Skips whatever is left of the wizard after its playlist step, by touch, and enters the application. */
export async function finishSetUp(page: Page) {
  const enter = page.getByRole('button', { name: 'Start watching' });
  // A tap during the page turn does nothing, so the taps are not counted.
  await expect(async () => {
    if (await enter.isVisible()) return;
    await page.getByRole('button', { name: 'Skip', exact: true }).click({ timeout: 1000 });
    throw new Error('The wizard has more steps');
    // The last step prepares the first screen, and gives a slow backend its time.
  }).toPass({ intervals: [100], timeout: 20_000 + conditionMs });
  await enter.click();
}

/** The same with the remote. */
export async function finishSetUpByKeys(page: Page) {
  const enter = page.getByRole('button', { name: 'Start watching' });
  const skip = page.getByRole('button', { name: 'Skip', exact: true });
  const focusedText = () => page.evaluate(() => document.activeElement?.textContent ?? '');
  await expect(async () => {
    const text = await focusedText();
    if (text === 'Start watching') return;
    if (text === 'Skip') await page.keyboard.press('Enter');
    else if (/^(Continue|Finish)/.test(text)) await page.keyboard.press('ArrowLeft');
    else if (await skip.or(enter).first().isVisible()) await page.keyboard.press('ArrowDown');
    throw new Error('The wizard has more steps');
  }).toPass({ intervals: [30] });
  await page.keyboard.press('Enter');
}
