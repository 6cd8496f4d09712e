import type { Page } from '@playwright/test';
import { expect, test } from '../support/signed_in.ts';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

async function openChannelHealth(page: Page) {
  await button(page, 'State of the provider').click();
  await button(page, /^Channel health/).click();
  await expect(button(page, /FR\W+GÉNÉRALISTES/).last()).toBeVisible();
}

test('a scan shows the channels that are down; pins keep their dragged order when the backend fails', async ({
  page,
  app,
}) => {
  const screenshot = (name: string) =>
    page.screenshot({ path: test.info().outputPath(`${name}.png`), animations: 'disabled' });
  const rows = page.locator('[data-channel]');
  const order = () => rows.evaluateAll((all) => all.map((row) => row.getAttribute('data-channel')));
  for (const id of [1, 2, 3]) await app.weather.on(`/live/demo/demo/${id}.`, { status: 404 });
  await app.open();
  await openChannelHealth(page);
  await button(page, /FR\W+GÉNÉRALISTES.*Not scanned/).click();
  await expect(page.getByText('Channels scanned: 12. Online:')).toHaveCount(1);
  await button(page, /^Down$/).click();
  await expect.poll(async () => (await order()).sort()).toEqual(['1', '2', '3']);
  for (const id of [1, 2])
    await page.locator(`[data-channel="${id}"]`).getByRole('button', { name: 'Pin', exact: true }).click();
  await screenshot('results');
  await button(page, 'Back').last().click();
  await expect(button(page, /FR\W+GÉNÉRALISTES.*· 3/)).toBeVisible();
  await expect.poll(order).toEqual(['2', '1']);

  await rows.last().locator('[data-drag-handle]').hover();
  await page.mouse.down();
  await page.mouse.move(350, (await rows.first().boundingBox())!.y - 10, { steps: 20 });
  await expect.poll(order).toEqual(['1', '2']);
  await page.mouse.up();
  await expect
    .poll(
      async () =>
        (await app.call(`GET /playlists/${app.playlistId}/pinned-channels`)).data.channels[0].channelIndex,
    )
    .toBe(1);
  await screenshot('hub');

  await app.weather.clear();
  await app.weather.on('/pinned-channels', { reset: true });
  await app.open();
  await openChannelHealth(page);
  await expect.poll(order).toEqual(['1', '2']);
  await rows.first().getByRole('button').first().click();
  await expect(page.getByText('H.264')).toBeVisible();
  await screenshot('detail');

  await page.keyboard.press('Escape');
  await page.setViewportSize({ width: 1200, height: 800 });
  await expect(page.locator('aside [data-channel]')).toHaveCount(2);
  await screenshot('wide');
});
