import type { Page } from '@playwright/test';
import { startProvider } from '#local-services/provider/index.ts';
import { demoPlaylist } from '#local-services/testing.ts';
import { film } from '#local-services/world.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

const focused = (page: Page) => page.locator(':focus');
const field = (page: Page) => page.getByRole('textbox', { name: /^Film, series/ });
const inputFrame = (page: Page) => page.getByRole('button', { name: /^Film, series/ });

/** Playwright's keyboard does not have this key. */
async function pressSearchKey(page: Page) {
  await focused(page).dispatchEvent('keydown', { key: 'BrowserSearch' });
  await expect(field(page)).toBeFocused();
  await expect(page.getByText('q', { exact: true })).toBeVisible();
}

test('the search key leads to a begun film, which resumes; Back then clears the search', async ({
  page,
  app,
}) => {
  test.slow();
  const list = `${app.demoAddress}/player_api.php?username=demo&password=demo&action=get_vod_streams`;
  const [{ stream_id: id, name }] = (await (await fetch(list)).json()) as [
    { stream_id: string; name: string },
  ];
  const entry = { streamId: Number(id), mediaType: 'movie', title: name, playlistId: app.playlistId };
  await app.call('PUT /watch-progress', { ...entry, positionMs: 40_000, durationMs: 100_000 });
  const title = film(0).names.fr;
  await app.open();
  await pressSearchKey(page);
  await page.keyboard.type(title);
  await expect(page.getByRole('region', { name: 'Best match' })).toContainText('Resume');
  await app.press('ArrowDown');
  await expect(focused(page)).toContainText('1 min left');
  await app.press('Enter');
  await expectMovingPicture(page);
  // While the player shows its controls, Back only hides them.
  await expect(async () => {
    if (await inputFrame(page).isHidden()) await app.press('Escape');
    await expect(inputFrame(page)).toBeVisible({ timeout: 3000 });
  }).toPass();
  await expect(focused(page)).toContainText('Resume');

  await app.press('Escape');
  await expect(field(page)).toHaveValue('');
  await expect(focused(page)).toHaveText(title);
  await page.keyboard.down('Enter');
  await expect(page.getByRole('region', { name: 'Recent searches' })).toHaveCount(0);
  await page.keyboard.up('Enter');
  await expect(inputFrame(page)).toBeFocused();
  await app.press('Escape');
  await expect(page.getByRole('navigation').getByRole('button', { name: 'Search' })).toBeFocused();
});

test('Back leaves the field before it clears, and the mood roulette returns the focus', async ({
  page,
  app,
}) => {
  await app.open('Search');
  await expect(inputFrame(page)).toBeFocused();
  await pressSearchKey(page);
  await page.keyboard.type('ver');
  await app.press('Escape');
  await expect(inputFrame(page)).toBeFocused();
  await expect(field(page)).toHaveValue('ver');
  await expect(page.getByRole('heading', { name: /^\d\d films$/ })).toBeVisible();
  await app.press('ArrowDown', ...Array<string>(7).fill('ArrowRight'));
  await expect(focused(page)).toBeInViewport({ ratio: 0.9 });
  await app.press('Escape');
  await expect(field(page)).toHaveValue('');
  await expect(inputFrame(page)).toBeFocused();

  await app.press('ArrowDown', 'Enter');
  const headline = page.getByRole('heading', { level: 1 });
  await expect(headline).toBeVisible();
  await app.press('Enter');
  const wish = page.getByRole('textbox', { name: /^A comedy/ });
  await expect(wish).toBeFocused();
  await page.keyboard.type('space');
  await app.press('Escape');
  await expect(wish).not.toBeFocused();
  await expect(headline).toBeVisible();
  await app.press('Escape');
  await expect(focused(page)).toContainText('Not sure what to watch?');

  await pressSearchKey(page);
  await page.keyboard.type('A funny film for the whole family');
  await app.press('Enter');
  await expect(focused(page)).toContainText('Is that what you feel like?');
  await app.press('Enter');
  await expect(page.getByRole('button', { name: 'Other ideas' })).toBeVisible();
  await app.press('Escape');
  await expect(focused(page)).toContainText('Is that what you feel like?');
  await app.press('ArrowLeft');
  await expect(page.getByRole('navigation').getByRole('button', { name: 'Search' })).toBeFocused();
});

/** The portal has titles with each of these words that the device does not know yet. */
const WORDS =
  'phare inspecteur pilotes portrait sœurs lettre promesse pont bibliothèque rivière tailleur colonie témoin carte signal couronne marché exil minuit demain';

test('OK opens the title that has the focus, also after a portal has found others', async ({ page, app }) => {
  test.slow();
  const provider = await startProvider({ entries: 6000 });
  await app.addPlaylist(demoPlaylist(provider.address, { type: 'MAC_PORTAL' }));
  await app.open('Search');
  for (const word of WORDS.split(' ')) {
    const answer = provider.weather.hold('search=');
    await focused(page).dispatchEvent('keydown', { key: 'BrowserSearch' });
    await expect(field(page)).toBeFocused();
    await page.keyboard.type(word);
    await answer.arrived;
    await expect(page.getByRole('region', { name: 'Best match' })).toBeVisible();
    await app.press('ArrowDown', ...Array<string>(9).fill('ArrowRight'));
    const title = await focused(page).getAttribute('aria-label');
    const count = page.getByRole('heading', { name: /^\d+ films?$/ });
    const before = await count.textContent();
    answer.release();
    await expect(count, word).not.toHaveText(before!);
    await app.press('Enter');
    await expect(page.getByRole('heading', { level: 1 }).last(), word).toHaveText(title!);
    await app.press('Escape');
    await expect(field(page)).toBeVisible();
    await app.press('Escape');
    await expect(field(page)).toHaveValue('');
    provider.weather.clear();
  }
  await provider.close();
});
