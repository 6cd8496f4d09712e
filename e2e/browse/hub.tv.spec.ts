import { expect, test } from '../support/signed_in.ts';

test('reaches a film from hero, row, platform and category, and Back returns to the same tile', async ({
  page,
  app,
}) => {
  test.slow();
  const focused = page.locator(':focus');
  const region = (name: string) => page.getByRole('region', { name, exact: true });
  const pressUntil = (key: string, target: typeof focused) =>
    expect(async () => {
      if ((await target.and(focused).count()) === 0) await app.press(key);
      await expect(target.and(focused)).toHaveCount(1, { timeout: 300 });
    }).toPass({ intervals: [0] });
  /** OK is ignored shortly after the previous one, so it is repeated until a page has opened. */
  const enter = async () => {
    const tile = (await focused.elementHandle())!;
    const isCovered = () => tile.evaluate((element) => !!element.closest('[inert]'));
    await expect(async () => {
      if (!(await isCovered())) await app.press('Enter');
      await expect.poll(isCovered, { timeout: 5000 }).toBe(true);
    }).toPass();
    return tile;
  };
  const returnTo = async (tile: Awaited<ReturnType<typeof enter>>) => {
    await app.press('Escape');
    await expect.poll(() => tile.evaluate((element) => element === document.activeElement)).toBe(true);
  };
  const openAndReturn = async () => returnTo(await enter());

  await app.open('Films');
  // Down passes a row that is still an outline.
  for (const name of ['Platforms', 'Top 10 this week'])
    await expect(region(name).getByRole('button').first()).toBeAttached();
  const play = region('Featured').getByRole('button', { name: 'Watch', exact: true });
  await expect(play).toBeFocused();
  await app.press('ArrowLeft');
  await expect(page.getByRole('navigation').getByRole('button', { name: 'Films' })).toBeFocused();
  await app.press('ArrowRight');
  await expect(play).toBeFocused();
  await openAndReturn();

  await pressUntil('ArrowDown', region('Top 10 this week').getByRole('button'));
  await app.press('ArrowRight');
  await openAndReturn();

  await pressUntil('ArrowDown', region('Platforms').getByRole('button'));
  const platform = await enter();
  await expect(focused).toHaveText('Watch');
  await pressUntil('ArrowDown', region('Top 10').getByRole('button'));
  await openAndReturn();
  await returnTo(platform);

  await pressUntil('ArrowDown', page.getByRole('button', { name: 'All categories' }));
  await enter();
  const categories = page.getByRole('button', { name: /, \d+ films$/ });
  await expect(categories.first()).toBeVisible();
  await pressUntil('ArrowDown', categories);
  const category = await enter();
  await expect(focused).toHaveAttribute('aria-label');
  await app.press('ArrowDown', 'ArrowRight');
  await openAndReturn();
  await returnTo(category);
});
