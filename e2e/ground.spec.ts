/*
 * Opens the root page and waits for the text installationId.
 */
import { expect, test } from './test.ts';

test('the page reaches its host', async ({ page }) => {
  await page.goto('/');
  await expect(page.getByText('installationId')).toBeVisible();
});
