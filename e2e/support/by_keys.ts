import { expect, type Page } from '@playwright/test';
import type { HostProcess } from './host_process.ts';
import { navigationOf, openRailItem } from './rail.ts';
import { finishSetUpByKeys } from './set_up.ts';

export const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};

/**
 * Holds a key until the page takes it for held. The page counts the time, because on a
 * busy machine it lags behind.
 */
export async function hold(page: Page, key: string) {
  await page.keyboard.down(key);
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 600)));
  await page.keyboard.up(key);
}

/**
 * Starting at the sign-in screen, signs in a new user by keys, adds the playlist and opens the channel list.
 */
export async function openLiveTv(page: Page, host: HostProcess, name: string, link: string) {
  const account = { email: `${name}@example.org`, password: 'correct horse' };
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body: JSON.stringify(account) });
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('Create account');
  await press(page, 'ArrowRight');
  await page.keyboard.type(account.email);
  await press(page, 'Enter');
  await page.keyboard.type(account.password);
  await press(page, 'Enter', 'Enter');
  await addFirstPlaylist(page, link);
}

/** Adds the first playlist by keys and opens the channel list. */
export async function addFirstPlaylist(page: Page, link: string) {
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('A link (M3U)');
  await press(page, 'ArrowDown', 'ArrowDown');
  await page.keyboard.type(link);
  await press(page, 'Enter', 'Enter');
  await finishSetUpByKeys(page);
  await expect(navigationOf(page)).toBeVisible();
  if ((await page.locator('[data-tab="liveTv"]:not([inert])').count()) === 0)
    await openRailItem(page, 'Live TV');
  await expect(focused).toHaveAccessibleName('Channels');
}
