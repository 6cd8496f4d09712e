/*
 * Sets the playback options and the country with a remote, reloads the page and reads the same
 * rows again. One list of expected values serves both rounds, so it must follow the order of the
 * rows.
 */
import { expect, test } from './test.ts';
import { openLiveTv, press } from './tv_sign_in.ts';

test('playback and country are set by keys, and are there after a restart', async ({ page, host }) => {
  const focused = page.locator(':focus');
  const look = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });
  const openPlayback = async () => {
    const rail = page.getByRole('navigation');
    await expect(rail).toBeVisible({ timeout: 30_000 });
    // The number of keys to the rail and to "Settings" isn't fixed, so both loops look at the
    // focus before each press.
    while ((await rail.locator(':focus').count()) === 0) await press(page, 'ArrowLeft');
    while ((await focused.textContent()) !== 'Settings') await press(page, 'ArrowDown');
    await press(page, 'Enter');
    await expect(focused).toHaveText('Playlists');
    await press(page, 'ArrowDown', 'ArrowDown', 'Enter');
    await expect(focused).toContainText('Quality of channels');
  };
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  await page.goto(host.address);
  await openLiveTv(page, host, 'ada', `${provider}/get.php?username=demo&password=demo`);
  await openPlayback();

  // One Enter moves a row on to the value given here. "French" stands twice because two rows show
  // it.
  const chosen = ['Ask me', 'French', 'French', 'Large'];
  for (const value of chosen) {
    await press(page, 'Enter');
    await expect(focused).toContainText(value);
    await press(page, 'ArrowDown');
  }
  await expect(focused).toContainText('France');
  await press(page, 'Enter');
  // Enter opens the countries with the current one focused, and one step down is Belgium.
  await expect(focused).toHaveText('France');
  await press(page, 'ArrowDown');
  await look('countries');
  await press(page, 'Enter');
  await expect(focused).toContainText('Belgium · Change');
  await look('playback');

  await page.reload();
  await openPlayback();
  // No Enter in this round, so the rows are read without changing them.
  for (const value of [...chosen, 'Belgium']) {
    await expect(focused).toContainText(value);
    await press(page, 'ArrowDown');
  }
});
