import { expect, test } from '../support/signed_in.ts';

// The portal refuses to create a link before the player opens, and gives its reason in the box's profile. The
// other provider refuses the stream itself.
for (const type of ['XTREAM', 'MAC_PORTAL'] as const) {
  test.describe(type, () => {
    test.use({ demo: { type, viewer: 'single' } });

    test('says why the provider refuses a channel that was found by the search', async ({ page, app }) => {
      await app.open();
      await page.getByRole('button', { name: 'Search', exact: true }).click();
      await page.getByRole('textbox', { name: 'Search' }).fill('velrador plus');
      const channel = page.getByRole('region', { name: 'Live TV' }).getByRole('button').first();
      await expect(channel).toBeVisible();
      await app.weather.on('action=get_profile', { body: '{"js":{"status":1,"msg":"Subscription ended"}}' });
      await app.control('PATCH', '/viewers/single', { status: 'Expired' });
      await channel.click();
      await expect(page.getByText('Your subscription may have ended').first()).toBeVisible();
    });
  });
}
