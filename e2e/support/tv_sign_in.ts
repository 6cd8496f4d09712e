/*
 * Takes a television from its sign-in screen to the channel list by keyboard alone. openLiveTv
 * creates the account over HTTP, types it into the form and hands over to addFirstPlaylist, which
 * can also be called alone where the playlist screen comes first. Keys go to whatever has the
 * focus, so both functions wait for the expected element to be focused before they type.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import type { HostProcess } from './host_process.ts';
import { finishSetUpByKeys } from './set_up.ts';

export const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};

/** Starting at the sign-in screen, signs in a new user by keys, adds the playlist and opens the channel list. */
export async function openLiveTv(page: Page, host: HostProcess, name: string, link: string) {
  const account = { email: `${name}@example.org`, password: 'correct horse' };
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body: JSON.stringify(account) });
  const focused = page.locator(':focus');
  await expect(focused).toHaveAccessibleName('E-mail address', { timeout: 20_000 });
  await page.keyboard.type(account.email);
  await press(page, 'Enter');
  await page.keyboard.type(account.password);
  await press(page, 'Enter', 'Enter');
  await addFirstPlaylist(page, link);
}

/** Adds the first playlist by keys and opens the channel list. */
export async function addFirstPlaylist(page: Page, link: string) {
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('A link (M3U)', { timeout: 30_000 });
  await press(page, 'ArrowDown', 'ArrowDown');
  await page.keyboard.type(link);
  await press(page, 'Enter', 'Enter');
  await finishSetUpByKeys(page);
  const rail = page.getByRole('navigation');
  await expect(rail).toBeVisible({ timeout: 60_000 });
  // A tab without `inert` is the one in use. When set-up already ended on Live TV, the walk
  // through the rail is skipped.
  if ((await page.locator('[data-tab="liveTv"]:not([inert])').count()) === 0) await walkToLiveTv(page, rail);
  await expect(focused).toHaveAccessibleName('Channels', { timeout: 60_000 });
}

async function walkToLiveTv(page: Page, rail: Locator) {
  // How many steps lead to the rail depends on where the focus is, so ArrowLeft is repeated until
  // something inside the rail has it.
  await expect(async () => {
    await press(page, 'ArrowLeft');
    await expect(rail.locator(':focus')).toHaveCount(1, { timeout: 100 });
  }).toPass();
  const place = rail.getByRole('button', { name: 'Live TV' });
  while (!(await place.evaluate((element) => element === document.activeElement)))
    await press(page, 'ArrowDown');
  await press(page, 'Enter');
}
