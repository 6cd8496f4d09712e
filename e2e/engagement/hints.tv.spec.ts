/*
 * Delays the feed by four seconds, then checks that the hint which comes with the titles neither
 * takes the focus from the first Watch button nor covers it.
 */
import { expect, test } from '../support/signed_in.ts';

test.use({ showsHints: true });

test('a hint comes with the titles, and leaves the focused button in sight', async ({ page, app }) => {
  await app.weather.on('/explorer/all', { lateMs: 4000 });
  await app.open();
  const hint = page.getByRole('complementary', { name: 'Can’t decide?' });
  const watch = page.getByRole('button', { name: 'Watch', exact: true }).first();
  await expect(hint).toBeVisible();
  // isVisible does not wait, so the button must be there as soon as the hint is.
  expect(await watch.isVisible()).toBe(true);
  await expect(watch).toBeFocused();
  await expect(async () => {
    const [card, button] = [await hint.boundingBox(), await watch.boundingBox()];
    // The hint must lie wholly above or below the button. A card from 500 to 600 passes with a
    // button at 620, not with one at 580.
    expect(card!.y + card!.height < button!.y || card!.y > button!.y + button!.height).toBe(true);
  }).toPass();
});
