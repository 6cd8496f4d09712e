/*
 * Checks that the page runs no script put in place of its own. In one test the host ends and
 * another server answers on its port; in the other a route swaps a script that is loaded on
 * demand. Both foreign scripts set globalThis.isTaken, so its absence at the end shows that
 * neither ran.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { expect, test } from '../support/signed_in.ts';

// The end of the host may cut off a worker's code, and the page refuses a foreign script.
test.use({ hostOptions: { expectedError: /a worker ended|worker\.onerror|dynamically imported/ } });

test('nothing is loaded from a program that takes the port of a host that has ended', async ({
  page,
  host,
  app,
}) => {
  await app.open('TV');
  await expect(page.getByText('Velrador Plus').first()).toBeVisible();
  // The wait begins before the host stops, because an earlier message would be missed.
  const isLost = page.waitForEvent('console', (message) => message.text().includes('/door'));
  await host.stop();
  await isLost;
  const asked: string[] = [];
  const stranger = createServer(({ url }, response) => {
    // The browser itself loads fonts, which contain no code.
    if (!/\.woff2?$/.test(url!)) asked.push(url!);
    response.setHeader('content-type', 'text/javascript').end('globalThis.isTaken = true;');
  });
  stranger.on('upgrade', (_, socket) => socket.end('HTTP/1.1 403 Forbidden\r\n\r\n'));
  await once(stranger.listen(Number(new URL(host.origin).port), '127.0.0.1'), 'listening');

  // Its code has not been loaded yet.
  await app.openTab('Agenda');
  // Two attempts to reconnect must arrive before the list is checked, so an empty list does not
  // come from looking too early.
  await once(stranger, 'upgrade');
  await once(stranger, 'upgrade');
  expect(asked).toEqual([]);
  stranger.close();
  // close() only stops new connections; those still open are ended here, before the host returns.
  stranger.closeAllConnections();
  await host.restart();
  await expect(page.getByRole('heading', { name: 'Never miss what you love' })).toBeVisible();
  expect(await page.evaluate(() => 'isTaken' in globalThis)).toBe(false);
});

test('the page runs no foreign code before it has noticed that the host has ended', async ({ page, app }) => {
  // This is valid code with an export, so the refusal does not come from a syntax error.
  const body = 'globalThis.isTaken = true; export const openNotificationsSheet = () => {};';
  await page.route('**/notifications_screen-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body }),
  );
  await app.open();
  const refused = page.waitForEvent('console', (message) => message.text().includes('integrity'));
  await page.getByRole('button', { name: 'Notifications' }).click();
  await refused;
  expect(await page.evaluate(() => 'isTaken' in globalThis)).toBe(false);
});
