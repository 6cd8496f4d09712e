import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlaylistHealthRefresher } from './playlist_health_refresher.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp(answer: (id: string) => Promise<unknown> = async () => ({ status: 'ONLINE' })) {
  const checkedAt = new Map<string, number>();
  const playlists = {
    playlists: [
      { id: 'a', status: 'online' },
      { id: 'b', status: 'offline' },
      { id: 'new', status: 'validating' },
    ],
    lastStatusAppliedAt: (id: string) => checkedAt.get(id) ?? null,
    applyPlaylistStatus: vi.fn((id: string) => void checkedAt.set(id, Date.now())),
  };
  const quickCheck = vi.fn(answer);
  const refresher = new PlaylistHealthRefresher({ quickCheck }, playlists as never);
  return { refresher, quickCheck, playlists };
}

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
