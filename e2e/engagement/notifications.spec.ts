/*
 * Makes the provider refuse its login and follows the outage into the page: a system notification,
 * a count on the bell and an emptied uptime. A recording subclass of Notification, installed
 * before the page loads, keeps the objects so that a click can be sent to one later. The click
 * must open the playlist and clear the count.
 */
import { expect, test } from '../support/signed_in.ts';

test.use({ permissions: ['notifications'] });

test('tells that the provider is down, and the tap opens the playlist', async ({ page, app, backend }) => {
  // A test cannot click the system's notification, so the page keeps each one that it creates.
  await page.addInitScript(() => {
    const shown: Notification[] = [];
    const Recording = class extends Notification {
      constructor(title: string, options?: NotificationOptions) {
        super(title, options);
        shown.push(this);
      }
    };
    Object.assign(window, { Notification: Recording, shown });
  });
  // A handle leaves the array in the page, so its Notification objects can still receive events; a
  // plain evaluate would return serialized copies.
  const shown = () => page.evaluateHandle(() => Reflect.get(window, 'shown') as Notification[]);
  await app.open();
  // The outage must not begin before the page has registered for push.
  await expect
    .poll(async () => backend.requests.map(({ call }) => call))
    .toContain('POST /api/push/register');

  const uptime = page.getByRole('button', { name: 'State of the provider', includeHidden: true });
  await expect(uptime).toHaveText(/%/);
  await app.weather.on('/player_api.php', { body: '{"user_info":{"auth":0}}' });
  // The check is repeated until exactly one notification exists. A second one would make every
  // later round fail as well.
  await expect(async () => {
    await app.call(`POST /playlists/${app.playlistId}/quick-check`);
    expect(await (await shown()).evaluate((all) => all.map(({ title }) => title))).toEqual(['Home']);
  }).toPass();
  const bell = page.getByRole('button', { name: 'Notifications', includeHidden: true });
  await expect(bell).toHaveText('1');
  await expect(uptime).toHaveText('');

  await (await shown()).evaluate(([first]) => first!.dispatchEvent(new Event('click')));
  await expect(page.getByRole('heading', { name: 'Home', level: 1 })).toBeVisible();
  await expect(bell).toHaveText('');
});
