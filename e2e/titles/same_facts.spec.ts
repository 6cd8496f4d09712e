/*
 * Gives expectSameFacts its way through the search with a mouse: fill in the name, click the first
 * match, and return through the browser's history.
 */
import { test } from '../support/signed_in.ts';
import { expectSameFacts } from './same_facts.ts';

test('a film and a series have the same facts through every protocol', async ({ page, app, backend }) => {
  await expectSameFacts(page, app, backend, {
    open: () => page.getByRole('button', { name: 'Search', exact: true }).click(),
    async openTitle(name, shown) {
      await page.getByRole('textbox', { name: 'Search' }).fill(name);
      await page.getByRole('button', { name: shown }).first().click();
    },
    return: async () => void (await page.goBack()),
  });
});
