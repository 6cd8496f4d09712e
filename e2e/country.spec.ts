import { button, press, signIn } from './add_playlist.ts';
import { expect, test } from './test.ts';

test('the country of the channels is searched and chosen, and is there after a restart', async ({
  page,
  host,
}) => {
  const look = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });
  await signIn(page, host, 'ada@example.org');
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  const form = { 'Server address': provider, 'User name': 'demo', Password: 'demo' };
  for (const [name, text] of Object.entries(form))
    await page.getByRole('textbox', { name, exact: true }).last().fill(text);
  await press(page, 'Add playlist');

  await press(page, 'Me');
  await press(page, 'Channel country France');
  const search = page.getByRole('textbox', { name: 'Search for a country' });
  await search.fill('atlantis');
  await expect(page.getByText('No country of that name')).toBeVisible();
  await search.fill('cote');
  await press(page, /Ivoire/);
  await expect(search).toHaveCount(0);
  await expect(button(page, /^Channel country Côte/)).toBeVisible();
  await look('settings');

  await page.reload();
  await press(page, 'Me');
  await press(page, /^Channel country Côte/);
  await expect(page.getByRole('button', { pressed: true, name: /Ivoire/ })).toBeInViewport({ ratio: 1 });
  await look('countries');
});
