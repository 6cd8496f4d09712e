/*
 * Drives a LiveRemote on a test page without rendering any component. Most cases call watch, which
 * opens the second of four channels and attaches the remote, then press keys or change the page's
 * view and read the remote's view back. Time is faked, so the hide, banner, guide and quiet
 * periods are checked to the millisecond. The last table tests stripWindow on its own.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { PerformanceTier } from '#core/device_facts.ts';
import type { CatchUpEntry } from '#features/catalogue';
import type { Track } from '#platform/contract.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerServices } from '../../player_services.ts';
import { openTestPage } from '../../testing/test_page.ts';
import { LiveRemote } from './live_remote.ts';
import { stripWindow } from './strip_window.ts';

beforeEach(() => {
  // performance is faked along with the timers because the quiet periods for Back and OK compare
  // performance.now() values, which would otherwise not move with wait.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval', 'performance'] });
});
/**
 * The async variant also lets promise callbacks run between timers.
 */
const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

const channelOf = (streamId: number) =>
  ({ streamId, name: `Channel ${streamId}`, versions: [] }) as unknown as LiveChannel;
const channels = [1, 2, 3, 4].map(channelOf);
const news: CatchUpEntry = {
  title: 'News',
  description: '',
  startTime: new Date(2026, 4, 1, 20),
  timeLabel: '20:00 – 20:30',
  start: '2026-05-01:20-00',
  durationMin: 30,
};

/**
 * Starts each case with channel 2 playing, the controls shown and the hide timer running. A low
 * tier makes the remote compact.
 */
async function watch(tier: PerformanceTier = 'high') {
  const requestEpg = vi.fn();
  const { page, players } = await openTestPage({
    launch: { kind: 'channel', liveChannel: channels[1]!, zapChannels: channels },
    device: { isTvDevice: true, performanceTier: tier },
    services: {
      liveQuality: { isLiveAutoQualityActive: () => false, pickLiveVersion: async () => 2 },
      streamAddresses: { resolveLiveStreamUrl: async () => 'http://tv.example/2' },
      liveTv: { recordRecentChannel() {}, requestEpg },
    } as unknown as Partial<PlayerServices>,
  });
  // The hide timer renews itself until the view reports a ready video, so cases that wait for
  // hiding need a player that plays.
  players.tellPlaying();
  const zapped: number[] = [];
  vi.spyOn(page.parts.channels, 'switchChannel').mockImplementation(async (channel) => {
    zapped.push(channel.streamId);
    page.show({ channel, replay: null });
  });
  const remote = new LiveRemote(page);
  remote.attach();
  const press = (key: string) => remote.handleKey({ key });
  return { page, players, remote, press, zapped, requestEpg };
}

describe('keys that nothing with the focus took', () => {
  it.each([
    // hidden, shown, in a panel
    ['ArrowUp', true, false, false],
    ['Enter', true, false, false],
    ['Info', true, true, true],
    ['MediaPlayPause', true, true, false], // Chromium
    ['MediaPlay', true, true, false], // Firefox
    ['MediaPause', true, true, false],
    ['Escape', false, false, false],
    ['ChannelUp', false, false, false],
    ['5', false, false, false],
  ])('%s', async (key, hidden, shown, inPanel) => {
    // A true result means the remote took the key. The three states are checked in the order
    // shown, hidden, panel, and hideControls comes in between because some keys change the
    // visibility themselves.
    const { remote, press } = await watch();
    expect(press(key)).toBe(shown);
    remote.hideControls();
    expect(press(key)).toBe(hidden);
    remote.openMenu({ kind: 'aspect' });
    expect(press(key)).toBe(inPanel);
  });

  it('leave a notice of the page its own buttons', async () => {
    const { page, remote, press } = await watch();
    remote.hideControls();
    page.show({ hasStalled: true });
    expect(press('ArrowLeft')).toBe(false);
    expect(remote.handleBack()).toBe(false);
  });
});

it('goes after 5 s without an arrow, and waits for a channel that opens', async () => {
  const { page, remote, press } = await watch();
  await wait(4900);
  // The arrow moves the hiding from 5000 to 9900 ms. Loading is on when that timer fires, so it
  // renews to 14,900 and then 19,900 ms, and the last wait ends at 20,800 ms.
  press('ArrowLeft');
  await wait(4900);
  expect(remote.view.isShown).toBe(true);
  page.show({ isLoading: true });
  await wait(6000);
  expect(remote.view.isShown).toBe(true);
  page.show({ isLoading: false });
  await wait(5000);
  expect(remote.view.isShown).toBe(false);
});

it('comes back with the way to try again when the channel fails, but not over a panel', async () => {
  const { page, remote } = await watch();
  remote.hideControls();
  page.show({ errorMessage: 'lost' });
  expect(remote.view.isShown).toBe(true);
  // Only a change from no error to an error brings the controls up, so the error is cleared before
  // the second failure.
  page.show({ errorMessage: null });
  remote.openMenu({ kind: 'tracks' });
  page.show({ errorMessage: 'lost' });
  expect(remote.view).toMatchObject({ isShown: false, menu: { kind: 'tracks' } });
});

it('takes two quick presses of Back for one', async () => {
  const { remote } = await watch();
  remote.openMenu({ kind: 'tracks' });
  expect(remote.handleBack()).toBe(true);
  expect(remote.view).toMatchObject({ menu: null, isShown: true });
  // A swallowed press does not restart the 350 ms period. The third press comes exactly 350 ms
  // after the first and counts, and with the controls shown it returns false to leave the player.
  await wait(349);
  expect(remote.handleBack()).toBe(true);
  await wait(1);
  expect(remote.handleBack()).toBe(false);
});

it('takes an OK pressed twice for one, unless the viewer has moved on', async () => {
  const { remote } = await watch();
  await wait(349);
  expect(remote.isHasty({ key: 'Enter' })).toBe(true);
  await wait(1);
  expect(remote.isHasty({ key: 'Enter' })).toBe(false);
  remote.showControls();
  // The arrow ends the quiet period early, so the OK right after it counts although no time has
  // passed.
  expect(remote.isHasty({ key: 'ArrowRight' })).toBe(false);
  expect(remote.isHasty({ key: 'Enter' })).toBe(false);
});

describe('zapping', () => {
  it('ends at the ends of the list, and asks for the programmes around the channel', async () => {
    const { remote, zapped, requestEpg } = await watch();
    // From channel 2 the steps give 3, 4, nothing past the end, then 3. Each switch restarts the
    // 250 ms guide timer, so one request goes out, for channel 3 and its neighbours.
    for (const step of [1, 1, 1, -1] as const) remote.zap(step);
    expect(zapped).toEqual([3, 4, 3]);
    await wait(250);
    expect(requestEpg.mock.calls).toEqual([[[2, 3, 4]]]);
  });

  it('rests a moment on slow televisions: three quick presses are one', async () => {
    const { remote, zapped, requestEpg } = await watch('low');
    // The view keeps channel 2 until the 150 ms rest is over, so each press aims at 3 and restarts
    // the timer.
    for (let count = 0; count < 3; count++) remote.zap(1);
    expect(zapped).toEqual([]);
    await wait(500);
    expect(zapped).toEqual([3]);
    expect(requestEpg).not.toHaveBeenCalled();
  });

  it('to the channel that plays only ends a replay, or tries again what failed', async () => {
    const { page, remote, zapped } = await watch();
    const retry = vi.spyOn(page, 'retry').mockImplementation(() => {});
    remote.zapTo(channels[1]!);
    expect([zapped, retry.mock.calls]).toEqual([[], []]);
    page.show({ errorMessage: 'Gone' });
    remote.zapTo(channels[1]!);
    expect(retry).toHaveBeenCalledOnce();
    page.show({ errorMessage: null, replay: news });
    remote.zapTo(channels[1]!);
    expect(zapped).toEqual([2]);
  });

  it('says where the viewer is while the controls are hidden, also when somebody else zapped', async () => {
    const { page, remote } = await watch();
    // No banner appears while the controls are shown, as the header already names the channel.
    page.show({ channel: channels[2]! });
    expect(remote.view.banner).toBe(null);
    remote.hideControls();
    const other = channelOf(99);
    page.show({ channel: other });
    expect(remote.view.banner).toBe(other);
    expect(remote.positionOf(other)).toBe(-1);
    await wait(2000);
    expect(remote.view.banner).toBe(null);
  });
});

describe('replays', () => {
  it('close their panel when they play, and say it when they cannot', async () => {
    const { page, remote } = await watch();
    const playReplay = vi.spyOn(page.parts.channels, 'playReplay').mockResolvedValueOnce('missing');
    remote.openReplayPanel();
    await remote.playReplay(news);
    expect(remote.view).toMatchObject({ isReplayPanelOpen: true, message: 'playerControls.cannotLoad' });
    playReplay.mockResolvedValueOnce('playing');
    await remote.playReplay(news);
    expect(remote.view).toMatchObject({ isReplayPanelOpen: false, isShown: true });
  });
});

it('goes through the subtitles, none after the last', async () => {
  const { page, players, remote, press } = await watch();
  const choose = vi.spyOn(page.parts.tracks, 'chooseSubtitle').mockImplementation(() => {});
  press('MediaTrackNext');
  expect(choose).not.toHaveBeenCalled();
  const french = { id: '3', kind: 'subtitle', title: null, language: 'fra' } as Track;
  players.tell({ kind: 'tracks', tracks: [french] });
  press('MediaTrackNext');
  expect(choose).toHaveBeenLastCalledWith(french);
  expect(remote.view.message).toBe('Français');
  // chooseSubtitle is mocked, so the player has to report the selected track before the next press
  // can move past it.
  players.tell({ kind: 'track', audio: null, subtitle: '3', video: null });
  press('MediaTrackNext');
  expect(choose).toHaveBeenLastCalledWith(null);
});

// Positions count from 0 and the end is exclusive. Position 50 on a high tier gives 15 channels on
// either side, 35 to 65; on a low tier it is 8, so position 99 starts at 91. Both ends are clamped
// to the list.
it.each([
  [100, 50, 'high', 35, 66],
  [100, 3, 'high', 0, 19],
  [100, 99, 'low', 91, 100],
  [5, 2, 'mid', 0, 5],
] as const)('shows of %i channels around number %i on a %s device', (count, position, tier, start, end) => {
  expect(stripWindow(count, position, tier)).toEqual({ start, end });
});
