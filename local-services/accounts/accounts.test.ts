import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Services, startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { backendCaller, openAccountsClient } from '../testing.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore() });
});
afterAll(() => services.close());

const password = 'correct horse';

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
  expect(refreshed.data.session?.refresh_token).not.toBe(data.session?.refresh_token);
  expect((await auth.getUser()).data.user?.id).toBe(data.user?.id);

  const call = backendCaller(services, refreshed.data.session!.access_token);
  expect(await call('GET /auth/me')).toMatchObject({ data: { user: { onboardingCompleted: false } } });
  expect((await auth.signOut()).error).toBeNull();
  expect((await call('GET /auth/me')).status).toBe(401);

  const refused = await auth.signInWithPassword({ email: 'ada@example.org', password: 'wrong one' });
  expect(refused.error?.message).toBe('Invalid login credentials');
  const signedIn = await auth.signInWithPassword({ email: 'ada@example.org', password });
  expect(signedIn.data.user?.id).toBe(data.user?.id);
});
