import { expect, test } from '../support/signed_in.ts';

test.use({ showsHints: true });

test('a hint leaves the focused button in sight', async ({ page, app }) => {
  await app.open();
  const hint = page.getByRole('complementary', { name: 'Can’t decide?' });
  await expect(hint).toBeVisible();
  const [card, button] = [await hint.boundingBox(), await page.locator(':focus').boundingBox()];
  expect(card!.y + card!.height < button!.y || card!.y > button!.y + button!.height).toBe(true);
});
