/*
 * Walks through the life of an account in the application: registering, signing in and out, a
 * forgotten password, deletion and signing in by another service. Each test runs on a host of its
 * own, whose pretended backend is steered through its weather address. Addresses meant for the
 * system's browser are caught in a file instead. The helpers build on one another: openSignIn
 * leads to the form that signIn and register fill in, openAccount continues from the wizard after
 * it, and signOut returns to the form.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { type RecordedHost, startRecordedHost } from '../support/backend_recorder.ts';
import type { HostProcess } from '../support/host_process.ts';
import { finishSetUp } from '../support/set_up.ts';
import { test as base, expect } from '../support/test.ts';

/**
 * The address is an empty string as long as nothing has been opened.
 */
interface Device extends RecordedHost {
  /** The last address that was opened in the system's browser. */
  openedOutside(): Promise<string>;
}

/** A device of its own for each test: nobody has signed in there before. */
const test = base.extend<{ own: Device }>({
  async own({ context }, use) {
    const desktop = await mkdtemp(join(tmpdir(), 'korvello-desktop-'));
    const opened = join(desktop, 'address');
    // Stands in for the system's command that opens addresses, as its folder comes first in PATH
    // below. It writes its argument without a line break, so the file holds exactly the address,
    // and a later one overwrites it.
    await writeFile(join(desktop, 'xdg-open'), `#!/bin/sh\nprintf %s "$1" > "${opened}"\n`, { mode: 0o755 });
    const device = await startRecordedHost({
      settings: { PATH: `${desktop}:${process.env.PATH}` },
      expectedError: /^The key of .* is missing/,
    });
    // This request shares its cookies with the pages of the context, so whatever cookies the
    // answer sets are there before a test opens the host.
    await context.request.get(device.host.address);
    // The file does not exist before the first opening. The empty string lets a test poll until an
    // address arrives.
    await use({ ...device, openedOutside: () => readFile(opened, 'utf8').catch(() => '') });
    // The host goes first, since its PATH still points into the folder that is removed next.
    await device.close();
    await rm(desktop, { recursive: true });
  },
});

/**
 * The outer spaces belong to the password: a form that trimmed them would send another one than
 * createAccount did.
 */
const password = ' Correct horse 1! ';
/**
 * Exact, because "Password" would otherwise match "Password again" too.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * An empty path addresses the weather itself: POST sets a disturbance, DELETE clears them.
 */
const tell = (host: HostProcess, method: string, path: string, body: object) =>
  fetch(`${host.services}/weather${path}`, { method, body: JSON.stringify(body) });
const createAccount = (host: HostProcess, email: string) =>
  tell(host, 'POST', '/accounts', { email, password });
/** Opens the newest mail's link in a browser, from where it leads back to the application. */
async function followMail(host: HostProcess) {
  // Takes the first link on the page of mails, and fails if there is none.
  const [, link] = /href="([^"]+)"/.exec(await (await fetch(host.mails)).text())!;
  // The link stands in HTML, so its ampersands are escaped: "a=1&amp;b=2" has to become "a=1&b=2"
  // before it is fetched.
  await fetch(new URL(link!.replaceAll('&amp;', '&'), host.services));
}

async function openSignIn(page: Page, host: HostProcess) {
  await page.goto(host.origin);
  await press(page, 'Skip');
}
async function signIn(page: Page, email: string, typed = password) {
  await field(page, 'E-mail address').fill(email);
  await field(page, 'Password').fill(typed);
  await press(page, 'Sign in');
}
async function register(page: Page, email: string) {
  await press(page, 'Create an account');
  await field(page, 'E-mail address').fill(email);
  await field(page, 'Password').fill(password);
  await field(page, 'Password again').fill(password);
  await page.getByRole('checkbox').check();
  await press(page, 'Create my account');
}
/** Opens the account page from the set-up wizard, which these accounts see after signing in. */
async function openAccount(page: Page) {
  await press(page, 'Later');
  await finishSetUp(page);
  await press(page, 'Me');
  // With a key, since the next tap may fall on the same place.
  await page.getByRole('button', { name: /^My account/ }).press('Enter');
}
/**
 * The first press opens a dialog, the second confirms there. Waiting for the password field makes
 * sure that the next step finds the sign-in form.
 */
async function signOut(page: Page) {
  await press(page, 'Sign out');
  await page.getByRole('dialog').last().getByRole('button', { name: 'Sign out' }).click();
  await expect(field(page, 'Password')).toBeVisible();
}

test('one user after the other: the second finds nothing of the first', async ({
  page,
  own: { host, requests },
}) => {
  // Bea's account exists before addresses have to be confirmed. She signs in later without a mail,
  // whereas Ada must follow hers.
  await createAccount(host, 'bea@example.org');
  await tell(host, 'PATCH', '/accounts', { confirmsAddresses: true });
  await openSignIn(page, host);
  await register(page, 'ada@example.org');
  await expect(page.getByText('Check your inbox')).toBeVisible();
  await followMail(host);
  await openAccount(page);
  await expect(page.getByText('ada@example.org').last()).toBeVisible();
  await signOut(page);

  // Requests without a token add nothing, and repeated tokens count once.
  const tokens = () => new Set(requests.flatMap(({ token }) => token ?? []));
  const before = tokens();
  // Ada's tokens are kept in a set by now. Emptying the array in place lets the same function see
  // just what comes after her.
  requests.length = 0;
  // The spaces around the address must not keep Bea out.
  await signIn(page, ' bea@example.org ');
  await openAccount(page);
  await expect(page.getByText('bea@example.org').last()).toBeVisible();
  await expect(page.getByText(/ada/i)).toHaveCount(0);
  // All of Bea's requests that carry a token carry the same one, and it is none of Ada's.
  expect(tokens().size).toBe(1);
  expect([...tokens()].filter((token) => before.has(token))).toEqual([]);
});

test('a second window follows a sign-in and a sign-out', async ({ page, context, own: { host } }) => {
  await createAccount(host, 'eve@example.org');
  await openSignIn(page, host);
  const second = await context.newPage();
  await second.goto(host.origin);
  await expect(field(second, 'Password')).toBeVisible();
  await signIn(page, 'eve@example.org');
  // Nobody has touched the second window: it reaches the wizard by itself.
  await expect(second.getByRole('button', { name: 'Later', exact: true })).toBeVisible();
  await openAccount(page);
  await signOut(page);
  await expect(field(second, 'Password')).toBeVisible();
});

test('says that the accounts are lost when their key is', async ({ page, own: { host } }) => {
  await createAccount(host, 'finn@example.org');
  await openSignIn(page, host);
  await signIn(page, 'finn@example.org');
  await expect(page.getByRole('button', { name: 'Later', exact: true })).toBeVisible();
  // The open page would load itself anew while the test opens it.
  await page.goto('about:blank');
  // The key files are removed while the host is down, so that it has to start without them.
  await host.stop();
  for (const name of ['services.key', 'services.key.copy']) await rm(join(host.data, 'own', name));
  await host.restart();
  await page.goto(host.origin);
  await expect(page.getByText('The accounts on this computer can no longer be read.')).toBeVisible();
  await expect(field(page, 'Password')).toBeVisible();
});

test('says in plain words why nobody comes in', async ({ page, own: { host } }) => {
  await createAccount(host, 'cleo@example.org');
  await openSignIn(page, host);
  const alert = page.getByRole('alert');
  // Nothing is filled in yet.
  await press(page, 'Sign in');
  await expect(alert).toHaveText('Please fill in all fields');
  await signIn(page, 'cleo@example.org', 'wrong');
  await expect(alert).toHaveText('E-mail address or password is wrong');
  // A single keystroke takes the old message away.
  await field(page, 'Password').press('x');
  await expect(alert).toHaveCount(0);
  // Breaks the connection at sign-in. Without a number of times it lasts until the DELETE below,
  // which registering depends on.
  await tell(host, 'POST', '', { place: '/auth/v1/token', reset: true });
  await signIn(page, 'cleo@example.org');
  await expect(alert).toHaveText('No connection. Please try again.');
  await tell(host, 'DELETE', '', {});

  await register(page, 'cleo@example.org');
  await expect(alert).toHaveText('There is already an account with this e-mail address');
  await page.getByRole('checkbox').uncheck();
  // The fields are still filled from the attempt before, so the missing consent is the one thing
  // left to complain about. Enter submits the form like the button.
  await field(page, 'Password again').press('Enter');
  await expect(alert).toHaveText('Please accept the terms first');
});

test('a forgotten password is replaced by way of a mail', async ({ page, own: { host, openedOutside } }) => {
  await createAccount(host, 'dora@example.org');
  await openSignIn(page, host);
  await press(page, 'Forgot your password?');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('textbox').fill('dora@example.org');
  await dialog.getByRole('textbox').press('Enter');
  await expect(page.getByText('The link for a new password is in a browser on this device')).toBeVisible();
  // The page of mails is opened in the system's browser, which the caught address proves.
  await expect.poll(openedOutside).toBe(host.mails);
  await followMail(host);
  await field(page, 'New password').fill(' battery staple ');
  await field(page, 'New password again').fill(' battery staple ');
  await press(page, 'Save password');
  await press(page, 'Continue');
  await openAccount(page);
  await signOut(page);
  // No newer mail has come, so this is the same link a second time, and it has been used up.
  await followMail(host);
  await expect(page.getByText('This link no longer works')).toBeVisible();
  // The spaces were saved with the new password and have to be typed again.
  await signIn(page, 'dora@example.org', ' battery staple ');
  await expect(page.getByRole('heading', { name: 'Which films do you love?' })).toBeVisible();
});

test('an account is only gone when its deletion succeeded', async ({ page, own: { host } }) => {
  await createAccount(host, 'eve@example.org');
  await openSignIn(page, host);
  await signIn(page, 'eve@example.org');
  await openAccount(page);
  // Fails the first deletion alone, so that the second attempt below goes through.
  await tell(host, 'POST', '', { place: '/api/auth/account', status: 500, body: '{}', times: 1 });
  await press(page, 'Delete account');
  await press(page, 'Something else');
  await page.getByRole('dialog').last().getByRole('button', { name: 'Continue' }).click();
  await press(page, 'Delete for good');
  await expect(page.getByText('The account could not be deleted')).toBeVisible();
  await press(page, 'Delete account');
  // This time the question for a reason is skipped, so both ways through the dialogs are taken.
  await press(page, 'Skip');
  await press(page, 'Delete for good');
  await expect(page.getByText('Your account has been deleted')).toBeVisible();
  // The right password is refused as well, since the account no longer exists.
  await signIn(page, 'eve@example.org');
  await expect(page.getByRole('alert')).toHaveText('E-mail address or password is wrong');
});

test('signs in by the page of another service', async ({ page, own }) => {
  await openSignIn(page, own.host);
  const google = page.getByRole('button', { name: 'Continue with Google' });
  const apple = page.getByRole('button', { name: 'Continue with Apple' });
  await apple.click();
  await expect(google).toBeDisabled();
  await expect.poll(own.openedOutside).toContain('provider=apple');
  // Back without having signed in there.
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  await expect(google).toBeEnabled();
  await google.click();
  await expect.poll(own.openedOutside).toContain('provider=google');
  // Plays the part of the other service's page: posting to the caught address signs Finn in, and
  // the application notices it without a further tap.
  const body = new URLSearchParams({ email: 'finn@example.org', password });
  await fetch(await own.openedOutside(), { method: 'POST', body });
  await openAccount(page);
  await expect(page.getByText('finn@example.org').last()).toBeVisible();

  await press(page, 'Partner code');
  const code = page.getByRole('dialog').last().getByRole('textbox');
  await code.fill('A-1');
  await code.press('Enter');
  await expect(page.getByText('We do not know this code')).toBeVisible();
  // The spaces around a valid code must not matter.
  await code.fill(' summer24 ');
  await press(page, 'Apply');
  await expect(page.getByText('The code is in place')).toBeVisible();
});
