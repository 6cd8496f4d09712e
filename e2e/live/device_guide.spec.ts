import { expect, test } from '../support/signed_in.ts';

test('the device collects the guide in workers when the home asks for it', async ({ app, backend }) => {
  await app.weather.on('action=get_short_epg', { body: '{"epg_listings":[]}' });
  await app.open();
  await expect.poll(() => backend.requests.some(({ call }) => call.includes('/live/device-epg'))).toBe(true);
});
