/*
 * Runs the signed-in application against a demo portal that misbehaves and counts the requests it
 * gets. The first test refuses one kind of request at a time and checks that the other lists still
 * load, that the provider is not marked as blocked, and that the requests come to an end. The
 * second lets two devices refresh together on one account and compares handshakes with list
 * requests.
 */
import { expect, it, vi } from 'vitest';
import { pause } from '#core/wait_at_most.ts';
import { openDemoAccount, renderSignedIn } from './testing/render_signed_in.tsx';

const PORTAL = { embedded: { provider: { entries: 600 } }, demo: { type: 'MAC_PORTAL' } } as const;
const FORBIDDEN = { status: 403 };
const UNAUTHORISED = { body: 'Authorization failed.' };
/** What a portal that refuses nothing is asked at a start. */
const USUAL_REQUESTS = 31;
const QUIET_MS = 1500;

/**
 * Counts from the moment it is called, since the spy sees no earlier requests. The returned
 * function reads the calls afresh each time.
 */
function countRequests({ weather }: Awaited<ReturnType<typeof openDemoAccount>>) {
  const strike = vi.spyOn(weather, 'strike');
  return (action = '') =>
    strike.mock.calls.filter(([, path]) => path.includes('/load.php') && path.includes(action)).length;
}

// Each row gives the refused request, the form of the refusal and the lists that must fail. An
// action without a type hits both kinds: `action=get_ordered_list` leaves films and series
// missing.
it.each([
  ['genres', 'action=get_genres', FORBIDDEN, []],
  ['channels', 'action=get_all_channels', UNAUTHORISED, []],
  ['categories of films', 'type=vod&action=get_categories', FORBIDDEN, ['films']],
  ['categories of series', 'type=series&action=get_categories', UNAUTHORISED, ['series']],
  ['series', 'type=series&action=get_ordered_list', FORBIDDEN, ['series']],
  ['films and series', 'action=get_ordered_list', UNAUTHORISED, ['films', 'series']],
  ['guide', 'action=get_epg_info', FORBIDDEN, []],
] as const)('shows all but the %s when a portal refuses these', async (_, action, storm, missing) => {
  const account = await openDemoAccount(PORTAL);
  const requests = countRequests(account);
  // Set before the sign-in, so that the first load already meets the refusal.
  account.weather.on(action, storm);
  const { services } = await renderSignedIn(null, { account });
  const { providerHealth, playlists } = services;
  const isRefused = vi.fn();
  providerHealth.subscribe(() => providerHealth.blocked && isRefused());
  const isMissing = (list: 'films' | 'series') => (missing as readonly string[]).includes(list);
  for (const list of ['films', 'series'] as const) {
    if (isMissing(list)) await vi.waitFor(() => expect(services[list].failure).not.toBeNull());
    else await vi.waitFor(() => expect(services[list].items).not.toEqual([]));
  }
  // Waits until a whole pause brings no new request. The count cannot be below 0, so starting at
  // -1 makes the loop run at least once.
  for (let before = -1; before < requests(); await pause(QUIET_MS)) before = requests();
  expect(requests()).toBeLessThanOrEqual(USUAL_REQUESTS + 20);
  expect(isRefused).not.toHaveBeenCalled();
  expect(playlists.activePlaylist?.status).toBe('online');
});

it('loads the lists of two devices at the same moment from a portal with one session for each box', async () => {
  const account = await openDemoAccount(PORTAL);
  account.embedded.provider.troubles.hasOneTokenPerBox = true;
  const devices = [await renderSignedIn(null, { account }), await renderSignedIn(null, { account })];
  account.weather.on('/load.php', { lateMs: 60 });
  const isRefused = vi.fn();
  for (const { services } of devices)
    services.providerHealth.subscribe(() => services.providerHealth.blocked && isRefused());
  // Begun after both sign-ins, so that their handshakes do not count.
  const requests = countRequests(account);
  const refreshes = devices.map(({ services }) => services.catalogueRefresh.refreshCatalogueNow());
  expect(await Promise.all(refreshes)).toEqual([true, true]);
  // They do not go on ending each other's sessions.
  expect(requests('handshake')).toBeLessThan(requests('get_ordered_list') / 3);
  expect(isRefused).not.toHaveBeenCalled();
});
