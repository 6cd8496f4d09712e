/*
 * Taps through the French intro to the sign-in form, then loads the application again to see that
 * the form comes at once. The recorder of the logo's places has to start before the first page
 * loads.
 */
import { followLogo } from '../support/logo_places.ts';
import { expect, test } from '../support/test.ts';

test('the first start shows the intro, in the language of the viewer, and only once', async ({ page }) => {
  const logoPlaces = await followLogo(page);
  await page.goto('/');
  await page.getByText('FR', { exact: true }).tap();
  await expect(page.getByRole('button', { name: 'Passer' })).toBeVisible();
  // A single recorded place means that the logo did not jump while the intro appeared.
  expect(await logoPlaces()).toHaveLength(1);

  for (const title of ['Trouvez ce qui vous plaît', 'Ne manquez aucun moment', 'Profils']) {
    await page.getByRole('button', { name: 'Continuer' }).tap();
    await expect(page.getByRole('heading', { name: title })).toBeInViewport({ ratio: 1 });
  }
  // The last step has nothing left to skip, so its button must be gone.
  await expect(page.getByRole('button', { name: 'Passer' })).toHaveCount(0);
  await page.getByRole('button', { name: 'Commencer' }).tap();
  const password = page.getByRole('textbox', { name: 'Mot de passe' });
  await expect(password).toBeVisible();
  await page.goBack();
  await page.goto('/');
  await expect(password).toBeVisible();
});
