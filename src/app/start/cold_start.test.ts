import { beforeEach, expect, it, vi } from 'vitest';
import { Latest } from '#core/latest.ts';
import { pause } from '#core/wait_at_most.ts';
import { ColdStart, type StartLoad } from './cold_start.ts';
import { ColdStartProgress } from './cold_start_progress.ts';

beforeEach(() => void vi.useFakeTimers());

function setUp({ status = 'online', degraded = false, loads = [] as readonly StartLoad[] }) {
  const playlist = { id: 'a', name: 'Mine', status };
  const playlists = {
    playlists: [playlist],
    activePlaylist: playlist,
    loadPlaylists: vi.fn(async () => {}),
  };
  const coldStart = new ColdStart({
    progress: new ColdStartProgress(),
    session: { hasSession: () => true, outage: { degraded } } as never,
    playlists: playlists as never,
    loads,
  });
  return { coldStart, playlists, playlist };
}

/** How long the start takes, in seconds. */
async function secondsOf(coldStart: ColdStart) {
  const begin = Date.now();
  let end = 0;
  void coldStart.run(new Latest().next()).then(() => {
    end = Date.now();
  });
  while (!end) await vi.advanceTimersByTimeAsync(100);
  return (end - begin) / 1000;
}

it.each([
  ['nothing but the list of playlists', [], 0],
  ['what the first screen needs', [3], 3],
  ['that, but not for ever', [3, 60], 8],
])('who has playlists waits for %s', async (_, seconds, taken) => {
  const loads: StartLoad[] = [
    ...seconds.map(
      (each): StartLoad => ({ step: 'profile', load: () => pause(each * 1000), isAwaited: true }),
    ),
    { step: 'finalize', load: () => pause(60_000) },
    { step: 'finalize', load: () => Promise.reject(new Error('bug')) },
  ];
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await secondsOf(setUp({ loads }).coldStart)).toBe(taken);
});

it('asks for no more than it must while the services are in trouble', async () => {
  const [needed, optional] = [vi.fn(async () => {}), vi.fn(async () => {})];
  const loads = [
    { step: 'library', load: needed },
    { step: 'library', load: optional, isOptional: true },
  ] as const;
  await secondsOf(setUp({ loads, degraded: true }).coldStart);
  expect([needed, optional].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
});
