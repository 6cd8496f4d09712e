import { expect, test } from '../support/signed_in.ts';

test('a television reaches all of Watch later, the features and the note of TMDB', async ({ page, app }) => {
  for (let id = 1; id <= 11; id++)
    await app.call('POST /bookmarks', { streamId: id, mediaType: 'movie', title: `Ferry ${id}` });
  await app.open();
  const focused = page.locator(':focus');
  const row = page.getByRole('region', { name: 'Watch later' });
  // It takes the focus when it comes, until the viewer has moved.
  await expect(page.getByRole('button', { name: 'Watch', exact: true }).first()).toBeFocused();
  await expect(async () => {
    await app.press('ArrowDown');
    expect(await row.evaluate((section) => section.contains(document.activeElement))).toBe(true);
  }).toPass();
  await app.press(...Array<string>(10).fill('ArrowRight'));
  await expect(focused).toContainText('See all');
  await app.press('Enter');
  await expect(focused).toContainText('Ferry');
  await expect(page.getByRole('button', { name: /Ferry/ })).toHaveCount(11);
  await app.press('Escape');

  await app.openTab('Settings');
  for (const [section, text] of [
    ['Discover', 'Several playlists'],
    ['Help', /^This product uses the TMDB API/],
  ] as const) {
    await expect(async () => {
      if (!(await focused.textContent())!.includes(section)) await app.press('ArrowDown');
      await expect(focused).toContainText(section, { timeout: 100 });
    }).toPass();
    await expect(page.getByText(text)).toBeVisible();
  }
});
