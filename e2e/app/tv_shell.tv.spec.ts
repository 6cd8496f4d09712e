import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { finishSetUpByKeys } from '../support/set_up.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/tv_page'));

async function openShell(page: Page) {
  await page.goto('/tv_page/index.html');
  await page.waitForFunction(() => 'tvShell' in globalThis);
}
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};

test('each page keeps its focus; Back opens the rail, leads home and ends the application', async ({
  page,
}) => {
  await openShell(page);
  const focused = page.locator(':focus');
  await expect(focused).toHaveText('Home 0.0');
  await press(page, 'ArrowDown', 'ArrowDown', 'ArrowRight', 'ArrowRight');
  await expect(focused).toHaveText('Home 2.2');

  // The rail has the page that is shown, and labels only while it is open.
  await press(page, 'ArrowLeft', 'ArrowLeft', 'ArrowLeft');
  await expect(focused).toHaveText('Home');
  await press(page, 'ArrowDown', 'Enter');
  await expect(focused).toHaveText('Live 0.0');
  await press(page, 'ArrowDown', 'ArrowRight', 'Enter');
  await expect(page.getByRole('heading', { name: 'Live, pressed 1' })).toBeVisible();

  // A page that still loads keeps the focus, and hands it on to what comes.
  await press(page, 'Escape', 'ArrowDown', 'Enter');
  await expect(page.getByText('Films loads')).toBeVisible();
  await expect(page.getByRole('navigation').locator(':focus')).toHaveCount(0);
  await expect(focused).toHaveText('Films 0.0');

  await press(page, 'Escape', 'ArrowUp', 'Enter');
  await expect(focused).toHaveText('Live 1.1');
  await expect(page.getByRole('heading', { name: 'Live, pressed 1' })).toBeVisible();
  // When the rail gets the focus without a key press, it returns it to the page.
  const loseFocusToRail = () =>
    page.evaluate(() => document.querySelector<HTMLElement>('nav button')!.focus());
  await loseFocusToRail();
  await expect(focused).toHaveText('Live 1.1');
  await press(page, 'Escape', 'ArrowRight');
  await expect(focused).toHaveText('Live 1.1');

  await page.evaluate(() =>
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'BrowserSearch', bubbles: true }),
    ),
  );
  await expect(focused).toHaveText('Search 0.0');
  await press(page, 'Escape');
  await expect(focused).toHaveText('Search');
  await press(page, 'Escape');
  await expect(focused).toHaveText('Home 2.0');
  expect(await page.evaluate(() => tvShell.quits)).toBe(0);
  await press(page, 'Escape');
  expect(await page.evaluate(() => tvShell.quits)).toBe(1);
});

test('the settings are walked in both directions of writing, and a sign-out leaves nothing behind', async ({
  page,
  host,
}) => {
  for (const email of ['ada@example.org', 'bob@example.org'])
    await fetch(`${host.services}/weather/accounts`, {
      method: 'POST',
      body: JSON.stringify({ email, password: 'correct horse' }),
    });
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  const focused = page.locator(':focus');
  const signIn = async (email: string) => {
    await expect(focused).toHaveText('Create account');
    await press(page, 'ArrowRight');
    await page.keyboard.type(email);
    await press(page, 'Enter');
    await page.keyboard.type('correct horse');
    await press(page, 'Enter', 'Enter');
    await expect(focused).toHaveText('A link (M3U)');
  };
  await page.goto('/tv_page/index.html?all');
  await signIn('ada@example.org');
  await press(page, 'ArrowDown', 'ArrowDown');
  await page.keyboard.type(`${provider}/get.php?username=demo&password=demo`);
  await press(page, 'Enter', 'Enter');
  await finishSetUpByKeys(page);
  const rail = page.getByRole('navigation');
  await expect(rail).toBeVisible();
  await page.evaluate(() => tvShell.services.destinations.open('languageSettings'));

  // Opened from elsewhere, the section has the focus.
  await expect(focused).toContainText('Switch profile');
  await press(page, 'Enter');
  await expect(page.getByRole('heading', { name: 'Who is watching?' })).toBeVisible();
  await expect(focused).toHaveAccessibleName('Main');
  // The picker can be left without choosing a profile.
  await press(page, 'Escape');
  await expect(rail).toBeVisible();
  await page.evaluate(() => tvShell.services.destinations.open('languageSettings'));
  await expect(focused).toContainText('Switch profile');
  await press(
    page,
    'ArrowDown',
    'ArrowRight',
    'ArrowRight',
    'ArrowRight',
    'ArrowRight',
    'ArrowRight',
    'Enter',
  );
  await expect(page.getByRole('heading', { name: 'الإعدادات' })).toBeVisible();
  await expect(focused).toHaveText('العربية');
  for (let step = 0; step < 6; step++) await press(page, 'ArrowRight');
  await expect(focused).toHaveText('الحساب والملفات الشخصية');
  // This is the last section; anything further down belongs to the panel beside it.
  for (let step = 0; step < 6; step++) await press(page, 'ArrowDown');
  await expect(focused).toHaveText('المساعدة');
  for (let step = 0; step < 6; step++) await press(page, 'ArrowUp');
  await expect(page.getByRole('button', { name: /^My playlist/ })).toBeVisible();
  await press(page, 'ArrowRight');
  await expect(rail.locator(':focus')).toHaveText('الإعدادات');
  // Back into the page, where the focus was; then to the languages again.
  await press(page, 'ArrowLeft', 'ArrowDown', 'ArrowLeft', 'ArrowDown');
  await press(page, 'ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'Enter');
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await expect(focused).toHaveText('English');

  await expect.poll(() => held(page)).not.toContain(0);
  await press(page, 'ArrowDown', 'ArrowDown', 'Enter');
  await expect(focused).toHaveText('Cancel');
  await press(page, 'ArrowRight', 'Enter');
  await expect(focused).toHaveText('Create account');
  expect(await held(page)).toEqual([0, 0, 0]);
  await signIn('bob@example.org');
});

/** Counts the user data that the application holds. */
const held = (page: Page) =>
  page.evaluate(() => {
    const { playlists, liveTv, films } = tvShell.services;
    return [playlists.playlists.length, liveTv.channels.length, films.items.length];
  });

const KEYS_PER_SECOND = 30;

/** Presses keys rapidly, and returns whether the focus was ever lost and what was logged. */
async function pressWildly(page: Page, keys: readonly string[], seconds: number) {
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error)));
  page.on('console', (message) => message.type() === 'error' && faults.push(message.text()));
  await page.evaluate(() => {
    const sample = () => {
      const { activeElement } = document;
      if (!activeElement || activeElement === document.body) console.error('Nothing has the focus');
      requestAnimationFrame(sample);
    };
    requestAnimationFrame(sample);
  });
  const presses: Promise<void>[] = [];
  const begin = Date.now();
  for (let random = 7; presses.length < seconds * KEYS_PER_SECOND; ) {
    // Sent without waiting for the one before, as a remote does it.
    for (; presses.length < ((Date.now() - begin) / 1000) * KEYS_PER_SECOND; ) {
      random = (random * 48271) % 2147483647;
      presses.push(page.keyboard.press(keys[random % keys.length]!));
    }
    await page.waitForTimeout(5);
  }
  await Promise.all(presses);
  return [...new Set(faults)];
}
const ARROWS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'];

test('thirty keys a second leave the focus somewhere and the log clean', async ({ page }) => {
  await openShell(page);
  const keys = [...ARROWS, ...ARROWS, 'Enter', 'Escape'];
  expect(await pressWildly(page, keys, 8)).toEqual([]);
});
