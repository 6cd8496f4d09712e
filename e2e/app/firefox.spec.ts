import sharp from 'sharp';
import { click, expect, expectPicture, see, test } from '../support/firefox.ts';

test.use({ viewport: { width: 1440, height: 900 } });

test('in Firefox, all that is clicked on the way through the application can be seen', async ({
  firefox: page,
}) => {
  await click(page, 'View details');
  await see(page, 'Favourite');
  await click(page, 'Back');
  await click(page, 'The greatest films');
  // The tiles' names come from the playlist while film data is slow, their ratings do not.
  await see(page, '8.9');
  await click(page, 'Back');

  await click(page, 'TV');
  // The home may name the same channel.
  await page.waitForSelector('[data-tab="liveTv"]:not([inert])');
  await click(page, 'Velrador Plus');
  await expectPicture(page);
  // The controls hide while the mouse rests.
  await page.mouse.move(700, 400);
  await click(page, 'Back');

  await click(page, 'Settings');
  await click(page, 'Downloads');
  const bar = (await page.waitForSelector('progress'))!;
  const { channels } = await sharp(await bar.screenshot()).stats();
  expect(
    Math.max(...channels.slice(0, 3).map(({ max }) => max)),
    'nothing of the bar is filled',
  ).toBeLessThan(100);
});
