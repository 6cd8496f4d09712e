import { press } from '../support/by_keys.ts';
import { expect, test } from '../support/signed_in.ts';

test('playback and country are set by keys, and are there after a restart', async ({ page, app }) => {
  const focused = page.locator(':focus');
  const screenshot = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });
  const openPlayback = async () => {
    await app.open('Settings');
    await expect(focused).toHaveText('My playlists');
    await press(page, 'ArrowDown', 'ArrowDown');
    await expect(page.getByText('Video quality')).toBeVisible();
    await press(page, 'Enter');
    await expect(focused).toContainText('Video quality');
  };
  await openPlayback();

  const chosen = ['Ask me', 'French', 'French', 'Large', '15 min'];
  for (const value of chosen) {
    await press(page, 'Enter');
    await expect(focused).toContainText(value);
    await press(page, 'ArrowDown');
  }
  await expect(focused).toContainText('France');
  await press(page, 'Enter');
  await expect(focused).toHaveText('France');
  await press(page, 'ArrowDown');
  await screenshot('countries');
  await press(page, 'Enter');
  await expect(focused).toContainText('Belgium · Change');
  await press(page, 'ArrowDown');
  await expect(page.getByText('Link an account on your phone')).toBeVisible();
  await expect(focused).toContainText('Reset audio and subtitle choices');
  await screenshot('playback');

  await openPlayback();
  for (const value of [...chosen, 'Belgium']) {
    await expect(focused).toContainText(value);
    await press(page, 'ArrowDown');
  }
});
