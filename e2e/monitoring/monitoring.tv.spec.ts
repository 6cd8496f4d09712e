/*
 * Walks the monitoring screen of the gallery with a remote, from the channel health to a finished
 * scan, back again and down through the remaining blocks.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from '../support/signed_in.ts';

test.use({ hostOptions: { args: ['--tv', '--environment', 'development'] } });

test('a remote opens a scan from the monitoring, and reaches every block', async ({ page, app }) => {
  await page.goto('/?page=gallery&folder=monitoring&example=ProviderMonitoringScreen');
  const button = (name: RegExp) => page.getByRole('button', { name });
  // Presses first and looks afterwards, so the focus must start above the target. Each try moves
  // one step and gives the focus 200 ms to arrive.
  const pressDownTo = (target: Locator) =>
    expect(async () => {
      await app.press('ArrowDown');
      await expect(target).toBeFocused({ timeout: 200 });
    }).toPass({ intervals: [0] });
  await expect(button(/^Channel health/)).toBeVisible();
  await pressDownTo(button(/^Channel health/));
  await app.press('Enter');
  await expect(button(/INFO.*Not scanned/).first()).toBeVisible();
  await pressDownTo(button(/INFO.*Not scanned/).first());
  await app.press('Enter');
  await expect(page.getByText('Channels scanned: 12. Online:')).toBeVisible();

  await app.press('Escape', 'Escape');
  // The names follow the order on the page, because the helper can't go back up.
  for (const name of ['Reliability', 'Server', 'Devices'])
    await pressDownTo(page.getByRole('region', { name, exact: true }).getByRole('button'));
});
