import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { type Services, startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { backendCaller, openAccountsClient } from '../testing.ts';
import type { Account } from './accounts.ts';

const store = new MemoryStore();
let services: Services;
beforeAll(async () => {
  services = await startServices({ store });
});
beforeEach(() => {
  services.accounts.options.confirmsAddresses = false;
});
afterAll(() => services.close());

const password = 'correct horse';
const login = 'com.korvello.app://login-callback/';

/** Follows the link in the latest mail and returns the address that it redirects to. */
async function answerMail(to: string) {
  const page = await (await fetch(services.mailsAddress)).text();
  expect(page).toContain(to);
  const { link } = services.accounts.mails.all.find((mail) => mail.to === to)!;
  return followed(fetch(services.settings.KORVELLO_ACCOUNTS_URL + link, { redirect: 'manual' }));
}
const followed = async (answer: Promise<Response>) => new URL((await answer).headers.get('location')!);

it('signs up, refreshes, signs out and in again', async () => {
  const { auth } = openAccountsClient(services);
  const { data, error } = await auth.signUp({
    email: 'Ada@Example.org',
    password,
    options: { data: { username: 'ada' } },
  });
  expect(error).toBeNull();
  expect(data.user).toMatchObject({ email: 'ada@example.org', user_metadata: { username: 'ada' } });
  const refreshed = await auth.refreshSession();
  expect((await auth.getUser()).data.user?.id).toBe(data.user?.id);

  const call = backendCaller(services, refreshed.data.session!.access_token);
  expect(await call('GET /auth/me')).toMatchObject({ data: { user: { onboardingCompleted: false } } });
  expect((await auth.signOut()).error).toBeNull();
  expect((await call('GET /auth/me')).status).toBe(401);
  const signedIn = await auth.signInWithPassword({ email: 'ada@example.org', password });
  expect(signedIn.data.user?.id).toBe(data.user?.id);
});

it('lets a new address in once its mail is answered', async () => {
  services.accounts.options.confirmsAddresses = true;
  const { auth } = openAccountsClient(services);
  const who = { email: 'bea@example.org', password };
  const signedUp = await auth.signUp({ ...who, options: { emailRedirectTo: login } });
  expect(signedUp.data).toMatchObject({ session: null, user: { email: who.email } });
  expect((await auth.signInWithPassword(who)).error?.code).toBe('email_not_confirmed');

  const address = await answerMail(who.email);
  expect(address.href.startsWith(login)).toBe(true);
  const { data } = await auth.exchangeCodeForSession(address.searchParams.get('code')!);
  expect(data.session).toBeTruthy();
  const again = await answerMail(who.email);
  expect(again.searchParams.get('error_code')).toBe('otp_expired');
});

it('recovers an account, only on the device that asked', async () => {
  const [mine, other] = [openAccountsClient(services).auth, openAccountsClient(services).auth];
  const email = 'cleo@example.org';
  const before = await other.signUp({ email, password });
  await mine.resetPasswordForEmail(email, { redirectTo: 'com.korvello.app://reset-password/' });
  const code = (await answerMail(email)).searchParams.get('code')!;
  await other.resetPasswordForEmail(email);
  expect((await other.exchangeCodeForSession(code)).error?.code).toBe('bad_code_verifier');
  expect((await mine.exchangeCodeForSession(code)).error).toBeNull();
  expect((await mine.updateUser({ password: 'battery staple' })).error).toBeNull();
  expect((await mine.signInWithPassword({ email, password })).error?.code).toBe('invalid_credentials');
  // Whoever was signed in with the old password is out.
  expect(services.accounts.authenticate(before.data.session!.access_token)).toBeNull();
});

it('takes every refresh token of a session, but no forged one', async () => {
  const { auth } = openAccountsClient(services);
  const { data } = await auth.signUp({ email: 'dora@example.org', password });
  const { refresh_token } = data.session!;
  // An earlier version has issued further ones meanwhile.
  const key = `account/${data.user!.id}`;
  const account = store.get(key) as Account;
  for (const session of Object.values(account.sessions)) session.turn = 5;
  await store.put(key, account);
  const refreshed = await auth.refreshSession({ refresh_token });
  expect(refreshed.data.user?.id).toBe(data.user?.id);
  expect((await auth.refreshSession()).error).toBeNull();
  const [accountId, session, , proof] = refresh_token.split('.');
  const forged = await auth.refreshSession({ refresh_token: `${accountId}.${session}.9.${proof}` });
  expect(forged.error?.code).toBe('refresh_token_not_found');
});

it('makes an account of a guest, who keeps what he has', async () => {
  services.accounts.options.confirmsAddresses = true;
  const { auth } = openAccountsClient(services);
  const guest = (await auth.signInAnonymously()).data.user!;
  expect(guest.is_anonymous).toBe(true);
  const email = 'eve@example.org';
  const asked = await auth.updateUser({ email, password }, { emailRedirectTo: login });
  expect(asked.data.user).toMatchObject({ id: guest.id, is_anonymous: true });
  await answerMail(email);
  expect((await auth.signInWithPassword({ email, password })).data.user).toMatchObject({
    id: guest.id,
    is_anonymous: false,
  });
});

it('signs in with an account of another service', async () => {
  const { auth } = openAccountsClient(services);
  const options = { redirectTo: login, skipBrowserRedirect: true };
  const { data } = await auth.signInWithOAuth({ provider: 'apple', options });
  expect(await (await fetch(data.url!)).text()).toContain('Sign in with Apple');
  const fill = (address: string, email: string, secret = password) =>
    fetch(address, {
      method: 'POST',
      body: new URLSearchParams({ email, password: secret }),
      redirect: 'manual',
    });
  const back = await followed(fill(data.url!, 'fay@example.org'));
  const signedIn = await auth.exchangeCodeForSession(back.searchParams.get('code')!);
  expect(signedIn.data.user?.email).toBe('fay@example.org');
  expect((await fill(data.url!, 'fay@example.org', 'not hers')).status).toBe(403);

  // A guest links the other service, using the tokens from the device's native sign-in.
  const device = openAccountsClient(services).auth;
  const guest = (await device.signInAnonymously()).data.user!;
  const google = `${services.settings.KORVELLO_ACCOUNTS_URL}/auth/v1/identity/google?redirect_to=${login}`;
  const token = (await followed(fill(google, 'gus@example.org'))).searchParams.get('id_token')!;
  const linked = await device.linkIdentity({ provider: 'google', token });
  expect(linked.data.user).toMatchObject({ id: guest.id, is_anonymous: false });
  // Claiming an address does not prove ownership of it.
  const stolen = (await followed(fill(google, 'fay@example.org'))).searchParams.get('id_token')!;
  expect((await device.signInWithIdToken({ provider: 'google', token: stolen })).error?.code).toBe(
    'email_exists',
  );
});

it.each([
  'korvello://pair?code=ABCD-EFGH',
  'com.korvello.app://pair?code=ABCD-EFGH',
  'com.korvello.app://login-callback/?code=planted',
  'http://127.0.0.1:4870/pair',
])('redirects to the sign-in callback instead of %s', async (wanted) => {
  const query = new URLSearchParams({ token: 'none', redirect_to: wanted });
  const address = `${services.settings.KORVELLO_ACCOUNTS_URL}/auth/v1/verify?${query}`;
  const back = await followed(fetch(address, { redirect: 'manual' }));
  expect([back.href.split('?')[0], back.searchParams.get('code')]).toEqual([login, null]);
});

it.each([
  ['taken address', { email: 'ada@example.org', password }, 'already registered'],
  ['no address', { email: 'ada@example', password }, 'is invalid'],
  ['short password', { email: 'new@example.org', password: 'short' }, 'Password should'],
])('refuses a sign-up with a %s', async (_, who, message) => {
  const { error } = await openAccountsClient(services).auth.signUp(who);
  expect(error?.message).toContain(message);
});

it('keeps accounts, sessions and ports over a restart on a full disk, and no password in the clear', async () => {
  const { data } = await openAccountsClient(services).auth.signUp({ email: 'hal@example.org', password });
  const address = services.settings.KORVELLO_API_URL;
  await services.close();
  // The library's open connections must see the close before they are reused.
  await new Promise((resolve) => setTimeout(resolve, 20));
  // The disk is full, and there is something to tidy up.
  await store.put('code/expired', { until: 0 });
  const writes = (['put', 'remove'] as const).map((write) =>
    vi.spyOn(store, write).mockRejectedValue(new Error('ENOSPC')),
  );
  services = await startServices({ store });
  for (const write of writes) write.mockRestore();
  expect(services.settings.KORVELLO_API_URL).toBe(address);
  const { auth } = openAccountsClient(services);
  const { refresh_token } = data.session!;
  expect((await auth.refreshSession({ refresh_token })).data.user?.id).toBe(data.user?.id);
  const stored = [...store.keys()].map((key) => JSON.stringify(store.get(key))).join();
  expect(stored).not.toContain(password);
});
