import { expect, test } from '../support/signed_in.ts';

test('finds a category without its accents, sorts it by year and opens a title', async ({ page, app }) => {
  await app.open('Films');
  await page.getByRole('button', { name: 'All categories' }).click();
  await page.getByRole('searchbox', { name: 'Search the categories' }).fill('comedie');
  await page.getByRole('button', { name: /^FR · Comédie, \d+ films/ }).click();

  const posters = page
    .locator('header:has(h1:has-text("FR · Comédie")) ~ [data-focus-list]')
    .getByRole('button');
  const names = () => posters.evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel));
  await expect(posters.first()).toBeVisible();
  const byDate = await names();
  await page.getByRole('button', { name: 'Year', exact: true }).click();
  await expect.poll(names).not.toEqual(byDate);

  await posters.first().click();
  await expect(page.getByRole('region', { name: 'More like this' })).toBeAttached();
});
