/*
 * Makes the local services answer that the oldest accepted build is 9000, then checks that the
 * application stops at its update button. The answer must be in place before the page loads.
 */
import { followLogo } from '../support/logo_places.ts';
import { expect, test } from '../support/test.ts';

test('a build that is no longer served lets nobody in, and leads to the new one', async ({ page, host }) => {
  const platforms = { androidtv: { latestBuild: 9000, minBuild: 9000 } };
  const body = JSON.stringify({
    success: true,
    data: { platforms, links: { play: 'https://store.example' } },
  });
  // The answer is itself a string within the request, hence the second stringify.
  const storm = JSON.stringify({ place: '/system/app-version', body });
  await fetch(`${host.services}/weather`, { method: 'POST', body: storm });
  const logoPlaces = await followLogo(page);
  await page.goto('/');
  const update = page.getByRole('button', { name: 'Update' });
  await expect(update).toBeFocused();
  expect(await logoPlaces()).toHaveLength(1);
  // Neither Back nor an arrow may lead away from the button.
  await page.keyboard.press('Escape');
  await page.keyboard.press('ArrowDown');
  await expect(update).toBeFocused();
  await expect(page.getByRole('textbox')).toHaveCount(0);
});
