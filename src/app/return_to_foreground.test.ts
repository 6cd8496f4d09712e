/*
 * Checks with fake timers what happens when the viewer comes back, and when a window stays open
 * for long. The first tests drive ReturnToForeground with stubs that write their names into one
 * list, so the order of the steps can be compared. The others run RefreshActivity with a real
 * PlaybackActivity and made-up ages of lists, and move the clock across its delays and limits.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { LifecycleState } from '#platform/platform.ts';
import { RefreshActivity } from './refresh_activity.ts';
import { type ReturnParts, ReturnToForeground } from './return_to_foreground.ts';

beforeEach(() => void vi.useFakeTimers());

/**
 * Builds a started ReturnToForeground for one situation. `done` collects the steps in the order
 * they ran, and `pass` plays changes of the window.
 */
function open(
  situation: { signedOut?: true; starting?: true; refusedToken?: true; unreachable?: true } = {},
) {
  const done: string[] = [];
  const note = (what: string) => async () => void done.push(what);
  let show: (state: LifecycleState) => void = () => {};
  const foreground = new ReturnToForeground({
    platform: {
      surroundings: {
        onLifecycle(listener: typeof show) {
          // Keeps the listener, through which `pass` later reports states as the platform would.
          show = listener;
          return () => {};
        },
      },
      preferences: { getInteger: () => Date.now(), set: async () => {} },
    } as unknown as ReturnParts['platform'],
    session: {
      hasSession: () => !situation.signedOut,
      // The refresh below still answers 'ok' with a refused token, so this answer alone must keep
      // the flags from being loaded.
      hasFreshToken: () => !situation.refusedToken,
      refreshSession: async () => {
        done.push('session');
        return 'ok' as const;
      },
    },
    coldStartProgress: { isActive: situation.starting === true },
    reachability: {
      backendUnreachable: situation.unreachable === true,
      // `push` returns the new length, so this notes the step and also reports the backend as
      // healthy.
      recheckBackendHealth: async () => done.push('health') > 0,
    },
    interactions: { flushInteractions: note('flush') },
    lifeCycles: { refreshOnReturn: note('flags') },
  });
  foreground.start();
  return {
    done,
    async pass(...states: LifecycleState[]) {
      // The states follow each other without a pause. The millisecond afterwards lets the
      // asynchronous steps finish.
      for (const state of states) show(state);
      await vi.advanceTimersByTimeAsync(1);
    },
  };
}

it.each([
  ['away and back', {}, ['flush', 'session', 'flags']],
  ['signed out', { signedOut: true }, ['flush']],
  ['during the start', { starting: true }, ['flush']],
  ['with a session that is refused', { refusedToken: true }, ['flush', 'session']],
  ['while the backend was out of reach', { unreachable: true }, ['flush', 'health', 'session', 'flags']],
] as const)('%s', async (_, situation, expected) => {
  const { done, pass } = open(situation);
  // A window that merely lost the focus was not away: without 'paused' nothing may run.
  await pass('inactive', 'resumed');
  expect(done).toEqual([]);
  await pass('paused', 'inactive', 'resumed');
  expect(done).toEqual(expected);
});

it('counts a few quick looks as one', async () => {
  const { done, pass } = open();
  await pass('paused', 'resumed', 'paused', 'resumed');
  expect(done.filter((what) => what === 'session')).toHaveLength(1);
  // Once these three seconds have gone by, another return counts as new and refreshes the session
  // a second time.
  await vi.advanceTimersByTimeAsync(3000);
  await pass('paused', 'resumed');
  expect(done.filter((what) => what === 'session')).toHaveLength(2);
});

// The limits are 6 hours for live and 12 for the catalogue: at 7 hours live alone is old, at 13
// both are. Playback that begins while live loads lets that list finish but stops films and
// series, as the activity checks again before each reload.
it.each([
  [5, [], []],
  [7, [], ['live']],
  [13, [], ['live', 'films', 'series']],
  // Playback began during the delay, or while the first list was loading.
  [13, ['start'], []],
  [13, ['live'], ['live']],
])('lists that are %i hours old, with a film opened at %j: %j', async (hours, opened, reloaded) => {
  const playback = new PlaybackActivity();
  const seen: string[] = [];
  const reload = (name: string) => async () => {
    seen.push(name);
    if (opened.includes(name as never)) playback.begin();
  };
  const refreshes = { live6h: [reload('live')], catalogue12h: [reload('films'), reload('series')] };
  const activity = new RefreshActivity({
    isRefreshingAll: () => false,
    playback,
    cacheAge: async () => hours * HOUR_MS,
    isInView: () => true,
    activePlaylistId: () => '1',
    lifeCycles: { staleRefreshes: (bucket) => refreshes[bucket], refreshOld: async () => {} },
  });
  void activity.refreshIfStale();
  // The second call finds the first still running and returns, so no list is loaded twice.
  void activity.refreshIfStale();
  if (opened.includes('start' as never)) playback.begin();
  // One second short of the 30-second delay, nothing may have been loaded yet.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(seen).toEqual([]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(seen).toEqual(reloaded);
});

it('renews the lists of a window that stays open for days, but not during a film or out of sight', async () => {
  const playback = new PlaybackActivity();
  const loadedAt = { live6h: Date.now(), catalogue12h: Date.now() };
  const seen: string[] = [];
  let isInView = true;
  const reload = (bucket: keyof typeof loadedAt) => [
    async () => {
      seen.push(bucket);
      // Makes the list young again, so the next reload is due a full limit later.
      loadedAt[bucket] = Date.now();
    },
  ];
  const activity = new RefreshActivity({
    isRefreshingAll: () => false,
    playback,
    isInView: () => isInView,
    activePlaylistId: () => '1',
    cacheAge: async (bucket) => Date.now() - loadedAt[bucket],
    lifeCycles: { staleRefreshes: reload, refreshOld: async () => {} },
  });
  activity.start();
  onTestFinished(() => activity.dispose());
  // Live is reloaded after about 6 and 12 hours, the catalogue after about 12, and live comes
  // first within a look.
  await vi.advanceTimersByTimeAsync(12.5 * HOUR_MS);
  expect(seen).toEqual(['live6h', 'live6h', 'catalogue12h']);
  const end = playback.begin();
  await vi.advanceTimersByTimeAsync(48 * HOUR_MS);
  end();
  // Set right after the film ends, with no time passing in between, so no look can find the window
  // both visible and idle.
  isInView = false;
  await vi.advanceTimersByTimeAsync(HOUR_MS);
  expect(seen).toHaveLength(3);
  isInView = true;
  // Six minutes are enough for one look, as these are five minutes apart. Both lists are long
  // overdue by then.
  await vi.advanceTimersByTimeAsync(HOUR_MS / 10);
  expect(seen.slice(3)).toEqual(['live6h', 'catalogue12h']);
});
