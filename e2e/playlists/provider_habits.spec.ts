import type { Page } from '@playwright/test';
import { startProvider } from '#local-services/provider/index.ts';
import type { Troubles } from '#local-services/provider/provider_parts.ts';
import { tap } from '../support/by_touch.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

/** Adds the playlist of a provider with these habits in the form, and watches a channel. */
async function addAndWatch(page: Page, kind: 'Xtream' | 'MAC', troubles: Partial<Troubles>) {
  const provider = await startProvider({ entries: 600, language: 'en', troubles });
  const fill = (label: string, text: string) =>
    page.getByRole('textbox', { name: label, exact: true }).fill(text);
  await page
    .getByRole('banner')
    .getByRole('button', { name: /^(?:Home|My playlist)/ })
    .tap();
  await tap(page, 'Add a playlist');
  await tap(page, kind);
  if (kind === 'Xtream') {
    await fill('Server address', provider.address);
    await fill('User name', 'demo');
    await fill('Password', 'demo');
  } else {
    await fill('Portal address', `${provider.address}/c/`);
    await fill('MAC address', '00:1A:79:00:00:01');
  }
  await tap(page, 'Add playlist');
  await expect(page.getByText('Your playlist is ready')).toBeVisible();
  await tap(page, 'Start watching');
  await tap(page, 'TV');
  await tap(page, /^Fennocourt TV/);
  await expectMovingPicture(page);
  return provider;
}

test('playlists play whose providers have habits of their own', async ({ page, app }) => {
  await app.open();
  const ofList = { lacksApi: true, packsList: true, wantsReferer: true, refusesRanges: true };
  const list = await addAndWatch(page, 'Xtream', ofList);
  await page.keyboard.press('Escape');
  const portal = await addAndWatch(page, 'MAC', { linksByNumber: true });
  await page.keyboard.press('Escape');
  const server = await addAndWatch(page, 'Xtream', { replaysByScript: true });
  await tap(page, 'Replays');
  const replays = page.getByRole('dialog').getByRole('button', { name: /\d\d:\d\d – \d\d:\d\d/ });
  await replays.first().tap();
  await expect(replays).toHaveCount(0);
  await expect(page.getByText('LIVE', { exact: true })).toHaveCount(0);
  await expectMovingPicture(page);
  await Promise.all([list, portal, server].map((provider) => provider.close()));
});
