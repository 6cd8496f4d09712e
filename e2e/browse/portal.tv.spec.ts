import { startProvider } from '#local-services/provider/index.ts';
import { demoPlaylist } from '#local-services/testing.ts';
import { expect, test } from '../support/signed_in.ts';

test("a portal's category shows what is known of it, and new films come on top until the viewer moves", async ({
  page,
  app,
}) => {
  test.slow();
  const provider = await startProvider({ entries: 20_000 });
  await app.addPlaylist(demoPlaylist(provider.address, { type: 'MAC_PORTAL' }));
  await app.open('Films');
  const openButton = async (name: string | RegExp) => {
    const button = page.getByRole('button', { name });
    await button.focus();
    // So soon after the last OK, another one would count as an accident.
    await page.waitForTimeout(400);
    await app.press('Enter');
    await expect(button).toBeHidden();
  };
  await openButton('All categories');
  const answer = provider.weather.hold('action=get_ordered_list');
  await openButton(/^EN · Comedy/);

  const films = page.getByRole('region', { name: 'EN · Comedy' }).locator('[data-cell]');
  const isFirstFocused = () =>
    films.first().evaluate((cell) => cell.contains(document.activeElement) && cell.textContent);
  await answer.arrived;
  await expect.poll(isFirstFocused).toBeTruthy();
  const held = await isFirstFocused();
  answer.release();
  await expect(films.nth(10)).toBeVisible();
  await expect.poll(isFirstFocused).toBeTruthy();
  expect(await isFirstFocused()).not.toBe(held);
  await provider.close();
});
