/*
 * Builds the session store, the backend client and the services for reachability and sign-in over
 * one test platform, and starts the session before handing them out. Requests and sign-outs are
 * recorded on the way, so a test can read which tokens were sent and why a session ended.
 */
import { onTestFinished, vi } from 'vitest';
import { AuthService } from '#core/auth/auth_service.ts';
import { PartnerCodes } from '#core/auth/partner_codes.ts';
import { SessionStore } from '#core/auth/session_store.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import { BackendClient } from '#core/net/backend_client.ts';
import { BackendReachability } from '#core/net/backend_reachability.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import type { LaunchFacts } from '#platform/contract.ts';
import { createEnvConfig } from '../env_config.ts';

export const TEST_DEVICE: DeviceRecord = {
  isTvDevice: false,
  hasOwnAccounts: false,
  deviceRamMb: 4096,
  performanceTier: 'mid',
  appVersionString: '1.0.0+50',
  deviceId: 'device-1',
  deviceName: 'Phone',
  osVersion: 'Linux 6.1.0',
  deviceType: 'MOBILE',
  devicePlatform: 'Android',
};

/**
 * Opens the session and backend clients on a separate device without screens. To simulate a restart, call
 * `close` and open it again with its `data`. `texts` returns the key as the text.
 */
export async function openDevice(settings: LaunchFacts['settings'], data?: string) {
  const platform = await createTestPlatform(data === undefined ? {} : { data });
  const environment = createEnvConfig({ environment: 'production', settings });
  // Only watches: requests still reach the platform, and `tokensSentTo` reads the headers from the
  // recorded calls.
  const request = vi.spyOn(platform.http, 'request');
  // Unlike the requests, this call is replaced, so nothing is opened and the promise resolves at
  // once.
  const openOutside = vi.spyOn(platform.device, 'openOutside').mockResolvedValue();
  const resetFeatures = vi.fn(async () => {});
  const session = new SessionStore({ platform, environment, resetFeatures });
  const http = new BackendClient({
    http: platform.http,
    backendApiBase: environment.backendApiBase,
    session,
    device: TEST_DEVICE,
    deviceNameHeader: 'Phone',
    language: () => 'en',
  });
  const reachability = new BackendReachability({ platform, session, device: TEST_DEVICE, environment });
  const partnerCodes = new PartnerCodes(platform.preferences, http);
  // The cast lets an object with just these two functions pass as the full type of the texts.
  const texts = { t: (key: string) => key, exists: () => true } as never;
  const auth = new AuthService({ session, http, device: platform.device, reachability, partnerCodes, texts });
  const signOuts: string[] = [];
  // Listens before the session starts, because a sign-out during the start would otherwise be
  // missing from `signOuts`.
  session.signOutEvents.listen((cause) => signOuts.push(cause));
  await session.startSessionStore();

  // A test that simulates a restart calls `close` itself, and `onTestFinished` calls it again, so
  // the second call must do nothing. The flag changes before the await, which also covers a call
  // made while the platform is still stopping.
  let isOpen = true;
  const close = async () => {
    if (!isOpen) return;
    isOpen = false;
    session.dispose();
    reachability.dispose();
    await platform.stop();
  };
  onTestFinished(close);
  return {
    platform,
    resetFeatures,
    session,
    http,
    reachability,
    partnerCodes,
    auth,
    openOutside,
    /** Causes of the sign-outs until now. */
    signOuts,
    close,
    /** Tokens of the calls that went to addresses with this text, in their order. */
    tokensSentTo: (place: string) =>
      request.mock.calls
        .filter(([{ address }]) => address.includes(place))
        .map(([{ headers }]) =>
          headers?.find(([name]) => name === 'Authorization')?.[1].replace('Bearer ', ''),
        ),
  };
}
