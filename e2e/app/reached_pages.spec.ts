import { expect, test } from '../support/signed_in.ts';

for (const [name, viewport, menu] of [
  ['a phone', { width: 390, height: 844 }, 'Me'],
  ['a phone held sideways', { width: 844, height: 390 }, 'Settings'],
  ['a laptop', { width: 1440, height: 900 }, 'Settings'],
] as const)
  test(`${name} reaches all of Watch later, the features and the note of TMDB`, async ({ page, app }) => {
    for (let id = 1; id <= 11; id++)
      await app.call('POST /bookmarks', { streamId: id, mediaType: 'movie', title: `Ferry ${id}` });
    await page.setViewportSize(viewport);
    await app.open();
    const button = (label: string | RegExp) => page.getByRole('button', { name: label }).last();
    const row = page.getByRole('region', { name: 'Watch later' });
    // Rows are drawn when the page scrolls near them. On a busy machine this one comes when it has been passed.
    await expect(async () => {
      if ((await row.count()) > 0) await row.scrollIntoViewIfNeeded({ timeout: 300 });
      else await page.keyboard.press('PageDown');
      await expect(row).toBeInViewport({ timeout: 300 });
    }).toPass();
    const all = row.getByRole('button', { name: 'See all' });
    await expect(async () => {
      await row.getByRole('button').last().scrollIntoViewIfNeeded();
      await expect(all).toBeVisible({ timeout: 300 });
    }).toPass();
    await all.click();
    await expect(button(/Ferry 1\b/)).toBeVisible();
    await button(/Ferry 11/).scrollIntoViewIfNeeded();
    await page.keyboard.press('Escape');

    await page.getByRole('button', { name: menu, exact: true }).click();
    await button('Discover').click();
    await expect(page.getByText(/^\d+ of \d+$/)).toBeVisible();
    if (menu === 'Me') await page.keyboard.press('Escape');
    await button('About').click();
    await expect(page.getByText(/^This product uses the TMDB API/)).toBeVisible();
  });
