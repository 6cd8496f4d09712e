/*
 * Takes one viewer through the watch list, the favourites and a second profile. The film to watch
 * later is added by a direct call, the favourites by hand in the page.
 */
import { openFavouritesSheet } from '../support/favourites_sheet.ts';
import { expect, test } from '../support/signed_in.ts';

test('a favourite is added, removed with a long press, and belongs to its profile', async ({ page, app }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await app.call('POST /bookmarks', { streamId: 7, mediaType: 'movie', title: 'The Ferry', year: '2021' });
  await app.open();
  await button('Me').click();
  await button('1 Watch later').click();
  await expect(button(/The Ferry/)).toBeVisible();
  await button('Back').last().click();

  await button('0 Favourites').click();
  await openFavouritesSheet(page, 'Films');
  const own = page.getByRole('button', { name: /^Remove / });
  for (const count of [1, 2]) {
    // A chosen film is then offered as "Remove …", so in the second round first() meets another
    // film.
    await button(/^Favourite: /)
      .first()
      .click();
    await expect(own).toHaveCount(count);
  }
  // Holding the button for 900 ms makes this a long press, which offers "Remove" instead of acting
  // at once.
  await page.getByRole('listitem').filter({ has: own }).first().click({ delay: 900 });
  await button('Remove').click();
  await expect(own).toHaveCount(1);
  await button('Close').click();
  await expect(button('Films · 1')).toBeVisible();
  await button('Back').last().click();

  await button('Switch profile').click();
  await button('Add profile').click();
  await page.getByRole('textbox', { name: 'Profile name' }).fill('Robin');
  await button('Cleo').click();
  await button('Create').click();
  await button('Skip all').click();
  await button('Robin').click();
  await button('Me').click();
  await expect(page.getByRole('heading', { name: 'Robin' }).last()).toBeVisible();
  // The first profile still has one favourite and one film to watch later, so the two zeros show
  // that neither list is shared.
  await expect(button('0 Favourites')).toBeVisible();
  await expect(button('0 Watch later')).toBeVisible();
});
