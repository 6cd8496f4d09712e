/*
 * Checks how a page gets to its host: the bare origin only explains what to do, the printed
 * address opens the page and drops the key from the URL, and an open page connects again after the
 * host was killed.
 */
import { expect, test } from '../support/test.ts';

test('the printed address opens the page and leaves the key out of sight', async ({ browser, host }) => {
  // A page made by the browser itself has its own context and thus no cookie from the fixtures.
  const stranger = await browser.newPage();
  await stranger.goto(host.origin);
  await expect(stranger.getByText('open the address that npm start has printed')).toBeVisible();
  await stranger.goto(host.address);
  await expect(stranger).toHaveTitle('Korvello');
  await expect(stranger).toHaveURL(`${host.origin}/`);
  await stranger.close();
});

test('an open page finds its host again after a crash', async ({ page, host }) => {
  await page.goto('/');
  const isConnected = async () =>
    (await (await page.request.post('/started-again', { data: { link: null } })).json()).isOpen;
  await expect.poll(isConnected).toBe(true);
  // SIGKILL cannot be caught, so the host gets no chance to say goodbye to the page.
  await host.restart('SIGKILL');
  await expect.poll(isConnected).toBe(true);
});
