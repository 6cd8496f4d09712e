/*
 * Opens pages of the gallery on top of each other and goes Back through the browser's history,
 * which must close the topmost first and leave the gallery only when none is open. The second test
 * repeats opening and closing with reduced motion.
 */
import { expect, test } from '../support/test.ts';

test.use({
  hostOptions: { args: ['--environment', 'development'] },
  contextOptions: { reducedMotion: 'no-preference' },
});

test('Back of the browser closes one page after the other, and leaves when none is left', async ({
  page,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().tap();
  const title = page.getByRole('heading', { level: 1 }).last();
  // This entry marks the end of the way: the last goBack() must arrive here.
  await page.goto('about:blank');
  await page.goto('/?page=gallery&folder=navigation');
  await press('fadeInRoute');
  await expect(title).toHaveText('fadeInRoute');
  await press('playerRoute');
  await expect(title).toHaveText('playerRoute');

  await press('Closes with Back');
  // This Back belongs to what the button has just opened, so playerRoute must still be there
  // afterwards.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Closes with Back' })).toBeVisible();
  await expect(title).toHaveText('playerRoute');

  await page.goBack();
  await expect(title).toHaveText('fadeInRoute');
  await press('fadeRoute');
  await press('Close with a result');
  await expect(page.getByText('A result', { exact: true })).toBeVisible();
  // fadeRoute has closed itself with a result. If its history entry were left over, this Back
  // would be spent on it and fadeInRoute would stay open.
  await page.goBack();
  await expect(title).toHaveCount(0);

  await press('tvFadeRoute');
  await expect(title).toHaveText('tvFadeRoute');
  // A reload closes the pages but keeps their history entries.
  await page.reload();
  await expect(page.getByRole('button', { name: 'tvFadeRoute' })).toBeVisible();
  // Until the state counts no page, Back could land on the gallery's own entry instead of
  // about:blank.
  await expect.poll(() => page.evaluate(() => history.state?.page ?? 0)).toBe(0);
  await page.goBack();
  expect(page.url()).toBe('about:blank');
});

test('all of it works without animations', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.goto('/?page=gallery&folder=navigation');
  for (const name of ['fadeInRoute', 'playerRoute']) {
    await page.getByRole('button', { name, exact: true }).tap();
    await expect(page.getByRole('heading', { level: 1 })).toHaveCSS('opacity', '1');
    await page.goBack();
    await expect(page.getByRole('heading', { level: 1 })).toHaveCount(0);
  }
  await page.goto('/?page=gallery&folder=overlays');
  await page.getByRole('button', { name: 'Ask' }).tap();
  await page.getByRole('button', { name: 'Delete' }).tap();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
