import type { Page } from '@playwright/test';
import { serveFilm } from './film_server.ts';
import { expect, test } from './test.ts';

let film: Awaited<ReturnType<typeof serveFilm>>;
test.beforeAll(async () => {
  film = await serveFilm('e2e/clips/two_languages.mkv');
});
test.afterAll(() => film.close());

const picture = (page: Page) => page.locator('canvas').screenshot();
const secondsOf = async (page: Page) => parseFloat(await page.getByRole('status').innerText());

test('a served film moves on the canvas, jumps and changes its language', async ({ page }) => {
  await page.goto(`/?play=${encodeURIComponent(film.address)}`);
  await expect.poll(() => secondsOf(page)).toBeGreaterThan(0.3);
  const first = await picture(page);
  await expect.poll(async () => (await picture(page)).equals(first)).toBe(false);

  await page.getByLabel('Position').fill('15');
  await expect.poll(() => secondsOf(page)).toBeGreaterThanOrEqual(15);
  expect(await secondsOf(page)).toBeLessThan(18);

  const language = page.getByLabel('Language');
  await expect(language.locator('option:checked')).toHaveText('Français');
  await language.selectOption('English');
  await expect(language.locator('option:checked')).toHaveText('English');
  await page.screenshot({ path: test.info().outputPath('playing.png') });
});
