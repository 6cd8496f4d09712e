import { beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import type { PortalCheck } from '#provider/portal/portal_client.ts';
import { ProviderHealth } from '#provider/provider_health.ts';
import { ClientHealthReports } from './client_health_reports.ts';
import type { XtreamAccountCheck } from './diagnosis/account_check.ts';
import type { Playlist } from './playlist.ts';
import { PlaylistHealthRefresher } from './playlist_health_refresher.ts';
import type { ProviderLogin } from './provider_login.ts';

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-05-01') }));

function setUp(
  answer: (id: string) => Promise<unknown> = async () => ({ status: 'ONLINE' }),
  current: ProviderLogin = { type: 'xtream', playlistId: 'a', account: ACCOUNT },
) {
  const checkedAt = new Map<string, number>();
  const playlists = {
    playlists: [
      { id: 'a', status: 'online' },
      { id: 'b', status: 'offline' },
      { id: 'new', status: 'validating' },
    ] as never,
    lastStatusAppliedAt: (id: string) => checkedAt.get(id) ?? null,
    applyPlaylistStatus: vi.fn((id: string) => void checkedAt.set(id, Date.now())),
    reportClientOutcome: vi.fn(),
  };
  const quickCheck = vi.fn(answer);
  const checkXtreamAccount = vi.fn(async (): Promise<XtreamAccountCheck> => ACTIVE);
  const reports = { reportClientHealth: vi.fn(async () => {}) };
  const checkPortal = vi.fn(async (): Promise<PortalCheck> => ({ errorCode: null, counts: COUNTS }));
  const providerHealth = new ProviderHealth();
  const refresher = new PlaylistHealthRefresher({
    providerHealth,
    service: { quickCheck } as never,
    activeProvider: { current },
    portal: { checkPortal },
    playlists,
    checkXtreamAccount,
    reports,
  });
  return { refresher, quickCheck, playlists, checkXtreamAccount, checkPortal, reports, providerHealth };
}
const ACCOUNT = {
  host: 'http://tv.example',
  username: 'ann',
  password: 'secret',
  liveFormat: 'ts',
} as const;
const COUNTS = { channelCount: 3, movieCount: 2, seriesCount: 1 };
const ACTIVE: XtreamAccountCheck = {
  ok: true,
  banned: false,
  errorCode: null,
  expiresAt: null,
  serverProtocol: null,
  authStatus: 'Active',
  liveUrlFormat: 'ts',
  m3uFallbackUrl: null,
  maxConnections: 1,
};

it('asks for one playlist once a minute, and for any every two seconds', async () => {
  const { refresher, quickCheck } = setUp();
  const askedFor = async (id: string, afterMs: number) => {
    vi.advanceTimersByTime(afterMs);
    quickCheck.mockClear();
    await refresher.refreshPlaylistHealth(id);
    return quickCheck.mock.calls.length === 1;
  };
  expect(await askedFor('new', 0)).toBe(false);
  expect(await askedFor('a', 0)).toBe(true);
  expect(await askedFor('b', 1999)).toBe(false);
  expect(await askedFor('b', 1)).toBe(true);
  expect(await askedFor('a', 57_999)).toBe(false);
  expect(await askedFor('a', 1)).toBe(true);
  refresher.resetPlaylistHealthThrottle();
  expect(await askedFor('b', 2000)).toBe(true);
});

it('gives an answer up after four seconds', async () => {
  const { refresher, playlists } = setUp(
    () => new Promise((resolve) => setTimeout(resolve, 5000, { status: 'OFFLINE' })),
  );
  const done = refresher.refreshPlaylistHealth('a');
  await vi.advanceTimersByTimeAsync(4000);
  await done;
  await vi.advanceTimersByTimeAsync(2000);
  expect(playlists.applyPlaylistStatus).not.toHaveBeenCalled();
});

const lastYear = new Date('2025-05-01');
it.each<[string, Partial<XtreamAccountCheck>, string | null, boolean]>([
  ['an account in order', {}, null, true],
  ['a banned one', { ok: false, banned: true, errorCode: 'banned', expiresAt: lastYear }, 'banned', true],
  ['a wrong password', { ok: false, errorCode: 'auth_failed' }, 'auth_failed', true],
  ['one that has run out and is still served', { expiresAt: lastYear }, 'expired', false],
  ['one that is called expired', { authStatus: 'EXPIRED' }, 'expired', false],
])('finds from this device %s', async (_, found, errorCode, isShown) => {
  const { refresher, playlists, checkXtreamAccount, reports } = setUp();
  checkXtreamAccount.mockResolvedValue({ ...ACTIVE, ...found });
  await refresher.refreshPlaylistHealth('b'); // whose login is not known
  await vi.advanceTimersByTimeAsync(2000);
  expect(checkXtreamAccount).not.toHaveBeenCalled();
  await refresher.refreshPlaylistHealth('a');
  await vi.advanceTimersByTimeAsync(0);
  const health = { ok: errorCode === null, errorCode, stage: 'auth' };
  expect(reports.reportClientHealth).toHaveBeenCalledExactlyOnceWith('a', expect.objectContaining(health));
  expect(playlists.reportClientOutcome.mock.calls).toEqual(isShown ? [['a', errorCode, health.ok]] : []);
});

it('tells the backend what it found out about a portal in its own session', async () => {
  const portal = { portalUrl: 'http://tv.example/c', macAddress: '00:1A:79:00:00:01' };
  const { refresher, checkPortal, playlists, reports, providerHealth } = setUp(undefined, {
    type: 'macPortal',
    playlistId: 'a',
    portal,
  });
  await refresher.refreshPlaylistHealth('a');
  const report = { ok: true, errorCode: null, stage: 'auth', latencyMs: 0, counts: COUNTS };
  expect(reports.reportClientHealth).toHaveBeenLastCalledWith('a', report);

  // What the device learns from then on is passed on without another question.
  checkPortal.mockClear();
  reports.reportClientHealth.mockClear();
  providerHealth.subscribe(() => void refresher.providerChanged());
  providerHealth.accountRefused();
  providerHealth.viewerAsks();
  providerHealth.failed(new Failure('timeout'), true, { isCertain: true });
  providerHealth.succeeded();
  const told = [
    [false, 'auth_failed'],
    [false, 'unreachable'],
    [true, null],
  ] as const;
  const calls = told.map(([ok, errorCode]) => ['a', { ok, errorCode, stage: 'auth' }]);
  expect(reports.reportClientHealth.mock.calls).toEqual(calls);
  expect(playlists.reportClientOutcome).toHaveBeenLastCalledWith('a', null, true);
  expect(checkPortal).not.toHaveBeenCalled();
});

it('checks an account that had ended once when the provider serves it again', async () => {
  const { refresher, quickCheck, playlists, providerHealth } = setUp();
  const ended = { id: 'a', status: 'offline', statusReason: 'subscription_expired' };
  playlists.playlists = [ended] as never;
  providerHealth.subscribe(() => void refresher.providerChanged());
  providerHealth.accountRefused({ hasReason: true });
  expect(quickCheck).not.toHaveBeenCalled();
  providerHealth.succeeded();
  providerHealth.succeeded();
  await vi.advanceTimersByTimeAsync(0);
  expect(quickCheck).toHaveBeenCalledOnce();
  expect(playlists.applyPlaylistStatus).toHaveBeenCalledWith('a', { status: 'ONLINE' });
});

it('tells the backend the same thing once an hour, once it was heard', async () => {
  const post = vi.fn(async () => ({ status: 500 }) as never);
  const playlist = { id: 'a/b', createdAt: '2026-05-01' };
  const reports = new ClientHealthReports({ post }, { playlists: [playlist as Playlist] });
  const isTold = async (errorCode: string | null, stage: 'auth' | 'playback' = 'auth') => {
    post.mockClear();
    await reports.reportClientHealth('a/b', { ok: errorCode === null, errorCode, stage });
    return post.mock.calls.length === 1;
  };
  expect(await isTold(null)).toBe(true);
  post.mockResolvedValue({ status: 200 } as never);
  expect([await isTold(null), await isTold(null), await isTold(null, 'playback')]).toEqual([
    true,
    false,
    true,
  ]);
  await reports.reportClientHealth('a/b', { ok: true, errorCode: null, stage: 'auth' });
  post.mockClear();
  for (let time = 0; time < 2; time++)
    await reports.reportClientHealth('a/b', { ok: true, errorCode: null, stage: 'auth', counts: COUNTS });
  expect(post).toHaveBeenCalledOnce();
  expect([await isTold('banned'), await isTold('banned')]).toEqual([true, false]);
  // It was deleted and added again, and has the same id.
  playlist.createdAt = '2026-05-02';
  expect([await isTold('banned'), await isTold('banned')]).toEqual([true, false]);
  vi.advanceTimersByTime(3_600_000);
  expect(await isTold('banned')).toBe(true);
  expect(post).toHaveBeenCalledWith(
    '/playlists/a%2Fb/client-health',
    { ok: false, stage: 'auth', errorCode: 'banned' },
    expect.anything(),
  );
});
