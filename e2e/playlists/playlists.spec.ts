/*
 * Takes new users through adding, switching, editing and deleting playlists by touch, including
 * what they are told when something fails. `tell` steers the services behind the host: it makes
 * accounts, changes viewers and lets the provider refuse or answer late. The page is used through
 * its visible names, and the requests recorded by `backend` show what was really sent. `signIn`
 * ends on the Xtream form, which `addAccount` then fills in.
 */
import type { Page } from '@playwright/test';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/new_device.ts';
import { finishSetUp } from '../support/set_up.ts';

/**
 * A POST to the bare path sets how the provider answers at a `place`: with another status or body,
 * or late. A body is sent only if one is given.
 */
const tell = (host: HostProcess, method: string, path: string, body?: object) =>
  fetch(`${host.services}/weather${path}`, { method, ...(body && { body: JSON.stringify(body) }) });
const providerOf = async (host: HostProcess) => (await tell(host, 'GET', '/provider')).text();
/**
 * A string must be the whole name, while a pattern may match part of it. Screens can lie over one
 * another with buttons of the same name, so the last one in the document is tapped.
 */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .tap();
const fill = (page: Page, name: string, text: string) =>
  page.getByRole('textbox', { name, exact: true }).fill(text);

/** Signs in as a new user and waits for the page that asks for the first playlist. */
async function signIn(page: Page, host: HostProcess, email: string) {
  await tell(host, 'POST', '/accounts', { email, password: 'correct horse' });
  await page.goto(host.address);
  await press(page, 'Skip');
  await fill(page, 'E-mail address', email);
  await fill(page, 'Password', 'correct horse');
  await press(page, 'Sign in');
  await expect(page.getByRole('heading', { name: 'Your first playlist' })).toBeVisible();
  // The page before it has a password, too, and takes a moment to fade away.
  await expect(page.getByRole('textbox', { name: 'E-mail address' })).toHaveCount(0);
  await press(page, 'Xtream');
}
/**
 * The provider's viewers have their user name as password, so one word serves for both. Without a
 * name the app picks one itself, such as `My playlist`.
 */
async function addAccount(page: Page, server: string, user: string, name = '') {
  await fill(page, 'Server address', server);
  await fill(page, 'User name', user);
  await fill(page, 'Password', user);
  await fill(page, 'Name (optional)', name);
  await press(page, 'Add playlist');
}
const inHeader = (page: Page, name: string | RegExp) =>
  page.getByRole('banner').getByRole('button', { name });

test('a whole message is pasted, and its playlist is still there when the backend is not', async ({
  page,
  context,
  host,
  backend,
}) => {
  // Without this grant the page could not use the clipboard unasked.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'], { origin: host.origin });
  await signIn(page, host, 'ada@example.org');
  const link = `${await providerOf(host)}/get.php?username=demo&password=demo&type=m3u_plus`;
  // The account interface refuses every call, so the link has to be added as a plain M3U playlist,
  // as the request checked below shows.
  await tell(host, 'POST', '', { place: '/player_api.php', status: 403 });
  // Earlier tests in this browser may have copied a link.
  await page.evaluate(() => navigator.clipboard.writeText('See you tonight'));
  await press(page, 'Paste');
  await expect(page.getByRole('alert')).toContainText('no link on the clipboard');
  // The full stop after the link belongs to the sentence and must not end up in the address.
  await page.evaluate((text) => navigator.clipboard.writeText(text), `Hi Ada, your access: ${link}. Enjoy!`);
  await press(page, 'Paste');
  await expect(page.getByText('Link found')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'User name' })).toHaveValue('demo');
  await press(page, 'Add playlist');
  await finishSetUp(page);
  await expect(inHeader(page, 'My playlist')).toBeVisible();
  const sent = backend.requests.find(({ call }) => call.startsWith('POST') && call.includes('/playlists?'))!;
  expect(sent.call).toMatch(/\/playlists\?pre_validated=1$/);
  expect(JSON.parse(sent.body)).toMatchObject({ type: 'M3U', url: link });

  // The backend goes down before the host starts again, so the playlist can come only from what
  // was stored on this side.
  backend.goDown();
  await host.restart();
  await page.goto(host.address);
  await expect(inHeader(page, 'My playlist')).toBeVisible();
});

test('says in plain words what is wrong', async ({ page, host }) => {
  await signIn(page, host, 'bea@example.org');
  const password = page.getByRole('textbox', { name: 'Password' });
  await password.tap();
  // A keyboard on the screen takes its part of the page.
  await page.setViewportSize({ width: 390, height: 420 });
  // The whole field must lie in the 420 px that are left, not just a part of it.
  await expect(password).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 390, height: 844 });
  const provider = await providerOf(host);
  await tell(host, 'POST', '', { place: '/shop', body: '<!doctype html><title>Subscribe now</title>' });
  const told = page.getByRole('alert');
  // Looks at the message twice, since the search for the reason goes on after it appears and must
  // not end with a different text.
  const refuses = async (text: RegExp) => {
    await expect(told).toContainText(text);
    await expect(page.getByText('Finding out why…')).toHaveCount(0);
    await expect(told).toContainText(text);
  };
  // Names ending in `.invalid` are reserved and never resolve. The message names the server
  // without its port.
  await addAccount(page, 'tv.invalid:8080', 'demo');
  await refuses(/no server named “tv.invalid”/);
  await addAccount(page, provider, 'guess');
  await refuses(/refuses this user name or password/);
  await addAccount(page, provider, 'expired');
  await refuses(/subscription with this provider ended on/);
  await press(page, 'M3U');
  // The old message must go with the old form, or it could be taken for the answer to the next
  // attempt.
  await expect(told).toHaveCount(0);
  // The field keeps only the link out of the text round it.
  await fill(page, 'Playlist link', `Look: ${provider}/shop !`);
  await expect(page.getByRole('textbox', { name: 'Playlist link' })).toHaveValue(`${provider}/shop`);
  await press(page, 'Add playlist');
  await refuses(/no playlist at this address/);
});

test('three playlists: one is left in the middle of a switch, then all are deleted', async ({
  page,
  host,
  backend,
}) => {
  await signIn(page, host, 'cleo@example.org');
  const provider = await providerOf(host);
  await addAccount(page, provider, 'demo', 'First');
  await finishSetUp(page);
  await expect(inHeader(page, 'First')).toBeVisible();
  const sheet = page.getByRole('dialog');
  for (const [user, name] of [
    ['single', 'Second'],
    ['banned', 'Third'],
  ] as const) {
    // The provider turns away a banned viewer, so this one is made active before its playlist is
    // added.
    await tell(host, 'PATCH', '/viewers/banned', { status: 'Active' });
    // The button bears the name of the playlist in use, which is another one in each round.
    await inHeader(page, /^(First|Second|Third)$/).tap();
    await press(page, 'Add a playlist');
    await addAccount(page, provider, user, name);
    await expect(page.getByText('Your playlist is ready')).toBeVisible();
    await press(page, 'Start watching');
    await expect(inHeader(page, name)).toBeVisible();
  }

  const active = sheet.getByRole('radio', { checked: true });
  // Each call with `action=get_` now takes 4 s, which leaves time to close the list in the middle
  // of the switch.
  await tell(host, 'POST', '', { place: 'action=get_', lateMs: 4000 });
  await inHeader(page, 'Third').tap();
  await sheet.getByRole('radio', { name: /^Second/ }).tap();
  await expect(sheet.getByText('Switching…')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(sheet).toHaveCount(0);
  // The list opens again only when the switch is over.
  await expect(async () => {
    // `isHidden` looks once without waiting, and the tap has a limit of its own, so a failed
    // attempt soon gives way to the next.
    if (await sheet.isHidden()) await inHeader(page, /^(First|Second|Third)$/).tap({ timeout: 2000 });
    await expect(active).toContainText('Second', { timeout: 1000 });
  }).toPass();
  await expect(sheet.getByText('Switching…')).toHaveCount(0);
  // Ends the delay, which would otherwise slow down the switch that follows a deletion.
  await tell(host, 'DELETE', '');

  const remove = async (name: string) => {
    await press(page, `Edit or delete “${name}”`);
    await press(page, 'Delete');
    await expect(page.getByRole('heading', { name: 'Delete this playlist?' })).toBeVisible();
    // A double tap does not answer the question.
    await page.waitForTimeout(600);
    await press(page, 'Delete');
  };
  await remove('Second');
  // The playlist in use was deleted, so another one has to take its place without being asked for.
  await expect(page.getByText('Now using “First”')).toBeVisible();
  await expect(active).toContainText('First');
  // The playlist that was activated first is active again.
  const chosen = backend.requests.flatMap(({ call }) => (call.endsWith('/set-active') ? [call] : []));
  // With a single call the first and the last would be the same one, and the comparison below
  // would prove nothing.
  expect(chosen.length).toBeGreaterThan(3);
  expect(chosen.at(-1)).toBe(chosen[0]);
  await remove('Third');
  await expect(sheet.getByText('1 playlist', { exact: true })).toBeVisible();
  // A reload shows the backend's state rather than the cached one.
  await page.reload();
  await inHeader(page, 'First').tap();
  await remove('First');
  await expect(sheet.getByText('No playlist yet')).toBeVisible();
  await press(page, 'Add a playlist');
  await expect(page.getByRole('heading', { name: 'Add a playlist' })).toBeVisible();
});

test('a playlist is edited, and a provider that refuses the account is told', async ({ page, host }) => {
  await signIn(page, host, 'dana@example.org');
  await press(page, 'No provider yet? Try the demo');
  await finishSetUp(page);
  await expect(inHeader(page, 'Demo')).toBeVisible();
  await press(page, 'Me');
  await press(page, /^My playlists/);
  await press(page, 'Manage the playlist in use');
  await expect(page.getByRole('article').getByText('Films', { exact: true })).toBeVisible();
  await press(page, 'Edit');
  const save = page.getByRole('button', { name: 'Save changes' });
  // Nothing has been changed yet, so there is nothing to save.
  await expect(save).toBeDisabled();
  // Two characters are one too few, and the form must say so instead of saving.
  await fill(page, 'Name', 'Li');
  await fill(page, 'Password', 'demo');
  await save.tap();
  await expect(page.getByText('At least 3 characters')).toBeVisible();
  await fill(page, 'Name', 'Living room');
  await save.tap();
  await expect(page.getByText('“Living room” was saved')).toBeVisible();
  await expect(page.getByRole('article').getByRole('heading', { name: 'Living room' })).toBeVisible();

  await press(page, 'Close');
  await tell(host, 'PATCH', '/viewers/demo', { status: 'Banned' });
  const refused = page.getByText('Your provider refuses this account');
  // The page learns of the ban only by asking the provider, so the refresh is pressed again until
  // the banner is there.
  await expect(async () => {
    await press(page, 'Refresh the whole library');
    await expect(refused).toBeAttached({ timeout: 1000 });
  }).toPass();
  // The banner belongs to the shell, below this page and the Me screen.
  for (const title of ['My playlists', 'Me']) {
    // Two quick taps at one place count as one.
    await page.waitForTimeout(600);
    // Both screens have a Back button, so the right one is found through the heading beside it.
    await page
      .locator('header', { has: page.getByRole('heading', { name: title, exact: true }) })
      .getByRole('button', { name: 'Back' })
      .tap();
  }
  await expect(refused).toBeVisible();
  // Takes back the ban, as other tests use the viewer `demo` too.
  await tell(host, 'PATCH', '/viewers/demo', { status: 'Active' });
});
