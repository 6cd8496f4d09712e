/*
 * Follows a new viewer from registering through adding a playlist to a moving picture, and back to
 * the list of channels. It is one long test because each step needs the state the one before has
 * left.
 */
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/new_device.ts';
import { finishSetUp } from '../support/set_up.ts';

test.use({ contextOptions: { reducedMotion: 'no-preference' } });

/** The whole journey from a fresh installation to watching television. */
test('from a fresh start to a playing channel, and back', async ({ page, host }) => {
  // A string must match the whole name, while a pattern may match a part. Of several matches the
  // last in the document is taken, since earlier pages may still be there.
  const press = (name: string | RegExp) =>
    page
      .getByRole('button', { name, exact: typeof name === 'string' })
      .last()
      .tap();
  const fill = (name: string, text: string) =>
    page.getByRole('textbox', { name, exact: true }).last().fill(text);
  const screenshot = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });

  await page.goto(host.address);
  await press('Skip');
  await press('Create an account');
  await fill('E-mail address', 'ada@example.org');
  await fill('Password', 'Correct horse 1!');
  await fill('Password again', 'Correct horse 1!');
  await page.getByRole('checkbox').check();
  await press('Create my account');

  await expect(page.getByRole('heading', { name: 'Your first playlist' })).toBeVisible();
  // The address of the demo provider is asked for at run time and typed in like a viewer's own.
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  await press('Xtream');
  await fill('Server address', provider);
  await fill('User name', 'demo');
  await fill('Password', 'demo');
  await press('Add playlist');
  await finishSetUp(page);

  await press('TV');
  await press('FR SPORTS');
  const channel = page.getByRole('button', { name: /Belragard Sport 1/ });
  await expect(channel).toContainText(/Football/);
  await screenshot('channels');
  await channel.tap();
  await expectMovingPicture(page);
  // Its neighbours are one swipe away.
  await expect(page.getByRole('button', { name: /^Now .*Belragard Sport 1/ })).toBeInViewport();
  await screenshot('watching');

  await page.goBack();
  // No canvas means that the player is really gone, not just covered.
  await expect(page.locator('canvas')).toHaveCount(0);
  // The list must still show the channel without scrolling.
  await expect(channel).toBeInViewport();
  await expect(page.getByRole('button', { name: 'Last watched' })).toBeAttached();
  await screenshot('back');
});
