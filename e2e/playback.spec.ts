/*
 * Plays a clip from a local film server and checks that it really moves, jumps and changes its
 * language. Movement is read from the pixels of the canvas and time from the status text. The
 * server is started once for the file and closed after the last test.
 */
import type { Page } from '@playwright/test';
import { serveFilm } from '../host/testing/film_server.ts';
import { expect, test } from './test.ts';

let film: Awaited<ReturnType<typeof serveFilm>>;
test.beforeAll(async () => {
  film = await serveFilm('e2e/clips/two_languages.mkv');
});
test.afterAll(() => film.close());

/** The pixels themselves: a screenshot would also change with what lies over the picture. */
const picture = (page: Page) =>
  page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    // Shrunk to 64 by 36 pixels, a picture becomes 9,216 numbers in one string, which is cheap to
    // compare.
    const copy = new OffscreenCanvas(64, 36).getContext('2d')!;
    copy.drawImage(canvas, 0, 0, 64, 36);
    return copy.getImageData(0, 0, 64, 36).data.join();
  });
/**
 * Text without a leading number gives NaN, which fails the comparisons, so the polls go on.
 */
const secondsOf = async (page: Page) => parseFloat(await page.getByRole('status').innerText());

test('a served film moves on the canvas, jumps and changes its language', async ({ page }) => {
  await page.goto(`/?play=${encodeURIComponent(`${film.origin}/film`)}`);
  await expect.poll(() => secondsOf(page)).toBeGreaterThan(0.3);
  const first = await picture(page);
  expect(new Set(first.split(',')).size).toBeGreaterThan(20); // not one colour
  await expect.poll(() => picture(page)).not.toBe(first);

  await page.getByLabel('Position').fill('15');
  // The film plays on while it is polled, so a stretch of four seconds counts as having arrived.
  const hasJumped = (seconds: number) => seconds >= 15 && seconds < 19;
  await expect.poll(async () => hasJumped(await secondsOf(page))).toBe(true);

  const language = page.getByLabel('Language');
  await expect(language.locator('option:checked')).toHaveText('Français');
  await language.selectOption('English');
  await expect(language.locator('option:checked')).toHaveText('English');
  await page.screenshot({ path: test.info().outputPath('playing.png') });
});
