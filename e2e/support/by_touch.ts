import type { Page } from '@playwright/test';
import type { GuideProvider } from './guide_provider.ts';
import type { HostProcess } from './host_process.ts';

export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).last();
export const tap = (page: Page, name: string | RegExp) => button(page, name).tap();
const fill = (page: Page, name: string, text: string) =>
  page.getByRole('textbox', { name, exact: true }).last().fill(text);

/** Signs in as a new user and waits for the page that asks for the first playlist. */
export async function signIn(page: Page, host: HostProcess, email: string) {
  const account = { email, password: 'correct horse' };
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body: JSON.stringify(account) });
  await page.goto(host.address);
  await tap(page, 'Skip');
  await fill(page, 'E-mail address', email);
  await fill(page, 'Password', account.password);
  await tap(page, 'Sign in');
  await page.getByRole('heading', { name: 'Your first playlist' }).waitFor();
  await tap(page, 'Xtream');
}
export async function addPlaylist(page: Page, { address, name }: GuideProvider) {
  await fill(page, 'Server address', address);
  await fill(page, 'User name', 'ada');
  await fill(page, 'Password', 'ada');
  await fill(page, 'Name (optional)', name);
  await tap(page, 'Add playlist');
}
