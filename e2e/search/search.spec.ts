import { person } from '#local-services/world.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

test('finds titles and channels without the backend, and actors with it', async ({ page, app }) => {
  test.slow();
  await app.weather.on('/smart-search', { silent: true });
  await app.open();
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  const field = page.getByRole('textbox', { name: 'Search' });
  await field.pressSequentially('ve');
  await expect(page.getByRole('region', { name: 'Films' })).toBeVisible();
  await field.pressSequentially('lrador plus');
  await page.getByRole('region', { name: 'Live TV' }).getByRole('button').first().click();
  await expectMovingPicture(page);
  await page.goBack();
  await expect(page.locator('canvas')).toHaveCount(0);

  await app.weather.clear();
  const { name } = person(3);
  await field.fill(name);
  await expect(page.getByRole('region', { name: 'Actors' })).toContainText(name);
  await page.goBack();
  await expect(page.getByRole('region', { name: 'Recent searches' })).toContainText('velrador plus');
  await page.goBack();
  await expect(field).toHaveCount(0);
});

for (const [device, size] of Object.entries({
  phone: { width: 390, height: 844 },
  laptop: { width: 1440, height: 900 },
}))
  test(`the home’s field asks for the wish that it shows, on a ${device}`, async ({ page, app }) => {
    await page.setViewportSize(size);
    await app.open();
    const answer = page.getByRole('button', { name: 'Other ideas' });
    await page.getByRole('button', { name: 'Say what you feel like watching' }).click();
    await expect(answer).toBeVisible();
    await page.getByRole('button', { name: 'Change the wish' }).click();
    const field = page.getByRole('textbox', { name: 'Search' });
    await expect(field).toHaveValue(/^\S+ .+ \S+$/);

    await page.getByRole('button', { name: 'Clear the search' }).click();
    await page.getByRole('button', { name: 'A funny film for the whole family' }).click();
    await expect(answer).toBeVisible();
  });
