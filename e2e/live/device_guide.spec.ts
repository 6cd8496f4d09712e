import { expect, test } from '../support/signed_in.ts';

test('the device collects the guide in workers when the home asks for it', async ({ app, page, backend }) => {
  // A page on a busy machine learns of its network only after these 800 ms. An unknown one passes for one that
  // costs money, where the device downloads no XMLTV.
  await page.addInitScript(() => {
    window.setTimeout = new Proxy(window.setTimeout, {
      apply: (start, _, [act, ms, ...rest]) => start(act, ms === 800 ? 60_000 : ms, ...rest),
    });
  });
  await app.weather.on('action=get_short_epg', { body: '{"epg_listings":[]}' });
  await app.open();
  await expect.poll(() => backend.requests.some(({ call }) => call.includes('/live/device-epg'))).toBe(true);
});
