/*
 * Checks on a phone 360 pixels wide that both sign-in fields line up with the button below them.
 */
import { expect, test } from '../support/test.ts';

test.use({ viewport: { width: 360, height: 740 } });

test('the sign-in fields are as wide as the button', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Skip' }).tap();
  const button = page.getByRole('button', { name: 'Sign in' });
  for (const name of ['E-mail address', 'Password']) {
    // The element around the input is measured, not the input itself.
    const field = page.getByRole('textbox', { name }).locator('..');
    // offsetWidth is a whole number, so equality is exact.
    const widthOf = (element: HTMLElement) => element.offsetWidth;
    expect(await field.evaluate(widthOf)).toBe(await button.evaluate(widthOf));
  }
});
