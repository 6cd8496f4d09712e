/*
 * Follows one device through a whole outage of the backend: no warning while signed out, then a
 * warning with one report, a manual check that fails and one that succeeds. Local services play
 * the backend and the accounts service, and their `weather` breaks single paths. A table then
 * checks the rule for warning by itself.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { openDevice } from '#app/testing/open_device.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { Failure } from '#platform/contract.ts';
import { shouldRaiseAlert } from './backend_reachability.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
// The services are shared, so a broken path must not reach the next test.
beforeEach(() => services.weather.clear());
afterAll(() => services.close());

it('warns while the backend cannot be reached, and asks no more than every ten minutes', async () => {
  const { auth, reachability, platform, tokensSentTo } = await openDevice(services.settings);
  const lost = new Failure('reset');
  services.weather.on('/api/health', { reset: true });
  await reachability.reportNetworkFailure(lost);
  expect(reachability.backendUnreachable).toBe(false); // nobody is signed in

  // The signed-out attempt has used up the ten minutes too, so the clock moves 601 seconds on,
  // just past the pause of 600. Only `Date` is faked, which leaves real timers to the network
  // calls.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 601_000 });
  await auth.register('ada@example.org', 'correct horse');
  vi.spyOn(platform.device, 'networkInterfaces').mockResolvedValue([
    { name: 'tun0', addresses: ['10.8.0.2'] },
  ]);
  await reachability.reportNetworkFailure(lost);
  expect(reachability).toMatchObject({ backendUnreachable: true, vpnDetected: true });
  expect(tokensSentTo('client_reachability_events')).toHaveLength(1);
  // The clock stands still, so this failure falls within the pause and sends no second report.
  await reachability.reportNetworkFailure(lost);
  expect(tokensSentTo('client_reachability_events')).toHaveLength(1);

  vi.mocked(platform.device.networkInterfaces).mockResolvedValue([]);
  const vpnStates: boolean[] = [];
  reachability.subscribe(() => vpnStates.push(reachability.vpnDetected));
  expect(await reachability.checkBackendNow()).toBe(false);
  // One notification, for the VPN state alone: the backend was unreachable before and still is.
  expect(vpnStates).toEqual([false]);
  services.weather.clear();
  expect(await reachability.checkBackendNow()).toBe(true);
  expect(reachability.backendUnreachable).toBe(false);
});

it.each([
  ['http_503', 'ok', false],
  ['timeout', 'ok', false],
  ['timeout', 'dns', true],
  ['refused', 'ok', true],
  ['not_api', 'none', true],
])('with the backend "%s" and its host "%s" it warns: %s', (backend, edge, warns) =>
  expect(shouldRaiseAlert(backend, edge)).toBe(warns),
);
