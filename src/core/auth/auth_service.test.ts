import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { openDevice } from '#app/testing/open_device.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore() });
});
beforeEach(() => {
  services.weather.clear();
  services.accounts.options.confirmsAddresses = false;
});
afterAll(() => services.close());

const password = 'correct horse';
const open = (data?: string) => openDevice(services.settings, data);
/** Follows the link in the newest mail to this address. */
async function answerMail(to: string) {
  const { link } = services.accounts.mails.all.find((mail) => mail.to === to)!;
  return followed(services.settings.KORVELLO_ACCOUNTS_URL + link);
}
async function followed(address: string, options: RequestInit = {}) {
  const answer = await fetch(address, { ...options, redirect: 'manual' });
  return answer.headers.get('location')!;
}

it('registers, waits for the mail, and is signed in by its link, also after a restart', async () => {
  services.accounts.options.confirmsAddresses = true;
  const device = await open();
  const email = 'ada@example.org';
  expect(await device.auth.register(` ${email} `, password, ' Ada ')).toEqual({
    success: true,
    message: 'errors.emailVerificationRequired',
    needsEmailConfirmation: true,
  });
  expect(device.session.hasSession()).toBe(false);
  expect(await device.auth.signInWithEmail(email, password)).toMatchObject({
    errorMessage: 'errors.emailNotConfirmed',
  });
  await device.auth.resendSignupEmail(email);
  await device.close();

  const restarted = await open(device.platform.data);
  const events: string[] = [];
  restarted.session.events.listen((event) => events.push(event));
  const link = await answerMail(email);
  expect(await restarted.session.openAuthLink(link)).toBe(true);
  expect(restarted.session.lastUser()).toMatchObject({ email, username: 'Ada' });
  expect(events).toEqual(['signedIn']);
  await expect(restarted.session.openAuthLink(link)).rejects.toThrow();
  expect(await restarted.session.openAuthLink('korvello://pair?code=1')).toBe(false);
});

it('recovers an account by its mail', async () => {
  const device = await open();
  const email = 'bea@example.org';
  await device.auth.register(email, password);
  await device.auth.signOut();
  expect(await device.auth.updatePassword('battery staple')).toBe(false);
  expect(await device.auth.resetPassword(email)).toBe(true);
  const events: string[] = [];
  device.session.events.listen((event) => events.push(event));
  await device.session.openAuthLink(await answerMail(email));
  expect(events).toEqual(['passwordRecovery']);
  expect(await device.auth.updatePassword(' battery staple ')).toBe(true);
  await device.auth.signOut();
  expect((await device.auth.signInWithEmail(email, ' battery staple ')).success).toBe(true);
});

it.each(['apple', 'google'] as const)('signs in with %s through the browser', async (provider) => {
  const device = await open();
  const asked = provider === 'apple' ? device.auth.signInWithApple() : device.auth.signInWithGoogle();
  expect(await asked).toEqual({ success: false, errorMessage: null });
  const body = new URLSearchParams({ email: `${provider}@example.org`, password });
  const link = await followed(device.openOutside.mock.lastCall![0], { method: 'POST', body });
  await device.session.openAuthLink(link);
  expect(device.session.lastUser()).toMatchObject({ email: `${provider}@example.org` });

  device.openOutside.mockRejectedValue(new Error('no browser'));
  expect(await device.auth.signInWithApple()).toMatchObject({ errorMessage: 'errors.noBrowser' });
});

it('says why nobody can sign in or up', async () => {
  const { auth } = await open();
  await auth.register('cleo@example.org', password);
  const refused = async (answer: ReturnType<typeof auth.register>) => await answer;
  for (const [answer, errorMessage] of [
    [refused(auth.signInWithEmail('cleo@example.org', 'wrong')), 'errors.invalidLoginCredentials'],
    [refused(auth.register('cleo@example.org', password)), 'errors.emailAlreadyExists'],
    [refused(auth.register('cleo', password)), 'errors.invalidEmail'],
    [refused(auth.register('new@example.org', 'short')), 'errors.weakPassword'],
  ] as const)
    expect(await answer).toEqual({ success: false, errorMessage });
  services.weather.on('/auth/v1', { reset: true });
  expect(await auth.signInWithEmail('cleo@example.org', password)).toEqual({
    success: false,
    errorMessage: 'errors.connectionRetry',
  });
});

it('deletes an account, and stays signed in when that fails', async () => {
  const { auth, session } = await open();
  await auth.register('dora@example.org', password);
  services.weather.on('/api/auth/account', { status: 500, body: '{"error":"Not today"}', times: 1 });
  expect(await auth.deleteAccount()).toEqual({ success: false, errorMessage: 'Not today' });
  expect(session.hasSession()).toBe(true);
  expect(await auth.deleteAccount()).toMatchObject({ success: true });
  expect(session.hasSession()).toBe(false);
  expect(await auth.signInWithEmail('dora@example.org', password)).toMatchObject({ success: false });
});

it('hands in a partner code once somebody is signed in, and keeps it while nobody answers', async () => {
  const { auth, partnerCodes } = await open();
  await partnerCodes.savePending('AB-1', 'link');
  expect(partnerCodes.readPending()).toBeNull();
  await partnerCodes.savePending(' abc123 ', 'elsewhere');
  await partnerCodes.savePending('LATER1', 'signup');
  expect(partnerCodes.readPending()).toBe('ABC123');
  services.weather.on('/auth/referral', { status: 503 });
  await auth.register('eve@example.org', password);
  await auth.refreshMe();
  expect(partnerCodes.readPending()).toBe('ABC123');
  services.weather.clear();
  await auth.refreshMe();
  expect(partnerCodes.readPending()).toBeNull();
});
