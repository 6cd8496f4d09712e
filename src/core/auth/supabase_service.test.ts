import { afterAll, beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '../../../host/testing/platform.ts';
import { type Services, startServices } from '../../../local-services/index.ts';
import { MemoryStore } from '../../../local-services/store.ts';
import type { DeviceRecord } from '../device_facts.ts';
import { AuthHttpClient } from '../net/auth_http_client.ts';
import { SupabaseService } from './supabase_service.ts';
import { UserState } from './user_state.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
beforeEach(() => services.weather.clear());
afterAll(() => services.close());

const device = { deviceId: 'd1', deviceName: null, deviceType: 'MOBILE', devicePlatform: 'Android' };
const password = 'correct horse';
let people = 0;

/** The session and the backend's client of one device; open it again with its `data` for a restart. */
async function openDevice(data?: string) {
  const platform = await createTestPlatform(data === undefined ? {} : { data });
  const userState = new UserState();
  const environment = {
    supabaseUrl: services.settings.KORVELLO_ACCOUNTS_URL,
    supabaseAnonKey: services.settings.KORVELLO_ACCOUNTS_KEY,
    hostedAuthConfigured: true,
  };
  const session = new SupabaseService({ platform, environment, userState });
  const http = new AuthHttpClient({
    http: platform.http,
    backendApiBase: `${services.settings.KORVELLO_API_URL}/api`,
    session,
    device: device as DeviceRecord,
    deviceNameHeader: null,
    language: () => 'en',
  });
  const signOuts: string[] = [];
  session.signOutEvents.listen((cause) => signOuts.push(cause));
  await session.startSessionStore();
  const close = async () => {
    session.dispose();
    await platform.stop();
  };
  onTestFinished(close);
  return {
    platform,
    userState,
    session,
    http,
    signOuts,
    close,
    async signUp() {
      const email = `person${++people}@example.org`;
      const { error } = await session.api.client.signUp({ email, password });
      expect(error).toBeNull();
      return email;
    },
  };
}

it('signs up and in, and asks the backend in the name of the user', async () => {
  const { session, http, signUp } = await openDevice();
  await signUp();
  expect(session.hasSession()).toBe(true);
  expect((await http.sendAuthorized('/auth/me')).json()).toMatchObject({ success: true });
});
