import sharp from 'sharp';
import { click, expect, see, test, watch } from '../support/firefox.ts';

test.use({ viewport: { width: 1440, height: 900 } });

// On a busy machine, keys and clicks can come before the page that they are meant for.
test.describe.configure({ retries: 4 });

test('in Firefox, all that is clicked on the way through the application can be seen', async ({
  firefox: page,
}) => {
  await click(page, 'View details');
  await see(page, 'Trailer');
  await click(page, 'Back');
  await click(page, 'The greatest films');
  await see(page, 'The Heirs in the Snow');
  await click(page, 'Back');

  await click(page, 'TV');
  // The home may name the same channel.
  await page.waitForSelector('[data-tab="liveTv"]:not([inert])');
  await watch(page, () => click(page, 'Velrador Plus'));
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
