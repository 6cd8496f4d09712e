/*
 * Gives expectSameFacts its way through the search with remote keys. The three steps depend on
 * each other's focus: openTitle starts from the focused input, and `return` has to lead back to it
 * for the next title.
 */
import { expect, test } from '../support/signed_in.ts';
import { expectSameFacts } from './same_facts.ts';

test('a film and a series have the same facts through every protocol', async ({ page, app, backend }) => {
  const input = page.getByRole('button', { name: /^Film, series/ });
  const bestMatch = page.getByRole('region', { name: 'Best match' });
  await expectSameFacts(page, app, backend, {
    open: () => app.openTab('Search'),
    async openTitle(name, shown) {
      await expect(input).toBeFocused();
      await app.press('Enter');
      // The key "q" belongs to the keyboard on the screen, whose appearance shows that typing can
      // begin.
      await expect(page.getByRole('button', { name: 'q', exact: true })).toBeVisible();
      await page.keyboard.type(name);
      await expect(bestMatch).toContainText(shown);
      await app.press('ArrowDown', 'Enter');
    },
    async return() {
      await app.press('Escape');
      await expect(bestMatch).toBeVisible();
      // Past the searches that were made before.
      await app.press('Escape', 'ArrowUp');
    },
  });
});
