/*
 * Runs `LiveTuner` against a real navigator, player bridge and failed-stream memory, while the
 * catalogue, quality choice and addresses are stubs. A test tunes a channel, then checks the
 * outcome it returns, the launch props on the navigator's current page and the error toasts.
 * Popping the navigator plays the viewer's part: it closes the player or answers the quality
 * picker. `createTuner` builds everything anew, so no state passes between tests.
 */
import { expect, it, vi } from 'vitest';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { Failure } from '#platform/contract.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { NativePlayerBridge } from '../native_player_bridge.tsx';
import type { ChannelLaunch } from '../page/player_launch.ts';
import { testLocator } from '../testing/test_page.ts';
import { LiveTuner, type LiveTunerServices } from './live_tuner.ts';
import { FailedStreams } from './quality/failed_streams.ts';

const channelOf = (streamId: number, otherStreamIds: readonly number[] = []) =>
  ({
    streamId,
    name: `Channel ${streamId}`,
    displayName: null,
    versions: [],
    otherStreamIds,
  }) as unknown as LiveChannel;
const [one, two, hidden] = [channelOf(1), channelOf(2), channelOf(3)];

/**
 * With `asks` set, the quality picker opens unless a call already names a `streamId`.
 */
function createTuner({ asks = false } = {}) {
  const navigator = new AppNavigator();
  const resolve = vi.fn(async (id: number): Promise<string | null> => `http://tv.example/${id}`);
  const rememberLiveVersion = vi.fn();
  const show = vi.fn();
  const services = {
    navigator,
    toasts: { show },
    device: { deviceType: 'TV', performanceTier: 'mid' },
    texts: { t: (key: string) => key },
    liveTv: {
      channels: [one, hidden, two],
      visibleChannels: () => [one, two],
      // Differs from the visible channels on purpose, so that a test can tell which list a call
      // used.
      channelsForSelectedCategory: () => [two],
    },
    liveQuality: {
      pickLiveVersion: async ({ streamId }: LiveChannel) => streamId,
      asksFor: () => asks,
      rememberLiveVersion,
    },
    streamAddresses: {
      resolveLiveStreamUrl: resolve,
      // Puts its arguments into the address, so that the launch props show which stream, length
      // and start were requested.
      fetchTimeshiftUrl: async (id: number, minutes: number, start: string): Promise<string | null> =>
        `${id} ${minutes} ${start}`,
    },
    playlists: { activePlaylist: { id: 'home' } },
    providerHealth: { blocked: false },
    featureUsage: { markFeatureUsed() {} },
    failedStreams: new FailedStreams(() => 'home'),
  };
  const nativePlayer = new NativePlayerBridge(services as never);
  const streamLocator = testLocator(services);
  // The spread copies the top level only. Tests must therefore change nested objects in place,
  // such as `providerHealth.blocked`; replacing a whole service afterwards would not reach the
  // tuner.
  const tuner = new LiveTuner({ ...services, nativePlayer, streamLocator } as unknown as LiveTunerServices);
  const launch = () => (navigator.current.page as { props: ChannelLaunch } | null)?.props;
  return { tuner, nativePlayer, services, navigator, resolve, rememberLiveVersion, launch, show };
}

it('opens one channel at a time, with those that the viewer zaps through', async () => {
  const { tuner, launch } = createTuner();
  // The first call registers its opening before it awaits anything, so the second finds it running
  // in the same tick.
  const outcomes = await Promise.all([tuner.tune(one!), tuner.tune(two!)]);
  expect(outcomes).toEqual(['opened', 'busy']);
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/1', zapChannels: [one, two] });
  // From a hidden channel, the viewer zaps to the visible ones.
  await tuner.tune(hidden!);
  // Channel 3 is missing from the visible list, so `withChannel` puts it in front: 3, 1, 2.
  expect(launch()?.zapChannels).toEqual([hidden, one, two]);
  // The selected category holds only channel 2, so channel 1 is put in front of it.
  await tuner.playLiveChannel(one!);
  expect(launch()?.zapChannels).toEqual([one, two]);
});

it('reports the channel that was watched last when the player closes', async () => {
  const { tuner, navigator } = createTuner();
  const onClosed = vi.fn();
  await tuner.playLiveChannel(one!, { onClosed });
  // The player was opened on channel 1; the popped result names the channel it ended on.
  navigator.pop({ channel: two });
  await vi.waitFor(() => expect(onClosed).toHaveBeenCalledWith(two));
});

it('says when there is nothing to play, and is ready for the next one', async () => {
  const { tuner, resolve, navigator, show } = createTuner();
  // The first request finds no address and the second throws. Later ones fall back to the default
  // stub, which lets the third attempt open.
  resolve.mockResolvedValueOnce(null).mockRejectedValueOnce(new Error('portal'));
  vi.spyOn(console, 'error').mockReturnValue();
  expect(await tuner.playLiveChannel(one!)).toBe('unavailable');
  expect(await tuner.tune(one!)).toBe('unavailable');
  expect(show.mock.calls.map(([text]) => text)).toEqual(Array(2).fill('playerControls.cannotLoad'));
  expect(navigator.canPop).toBe(false);
  expect(await tuner.tune(one!)).toBe('opened');
});

it('opens the next stream of a channel when a portal has no link for the first, but does not insist when it is away', async () => {
  const { tuner, resolve, launch } = createTuner();
  const channel = channelOf(1, [11, 12]);
  // A rejection leaves the search loop at once, so streams 11 and 12 are not asked for.
  resolve.mockRejectedValueOnce(new Failure('timeout'));
  expect(await tuner.tune(channel)).toBe('unavailable');
  expect(resolve).toHaveBeenCalledOnce();
  // Streams 1 and 11 have no link, so the default stub answers for 12, which the launch must also
  // report as its `liveStreamId`.
  resolve.mockResolvedValueOnce(null).mockResolvedValueOnce(null);
  expect(await tuner.tune(channel)).toBe('opened');
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/12', liveStreamId: 12 });
});

it.each<[string, (tuner: LiveTuner) => unknown]>([
  ['the list', (tuner) => tuner.playLiveChannel(one!)],
  ['an agenda or a search', (tuner) => tuner.tuneAfterLookup(one!, async () => [one!, {}])],
])('says that the provider refuses a channel opened from %s', async (_case, open) => {
  const { tuner, services, resolve, show } = createTuner();
  services.providerHealth.blocked = true;
  resolve.mockResolvedValueOnce(null);
  await open(tuner);
  // The `t` stub returns its key, so the toast text is the reason itself.
  expect(show.mock.lastCall?.[0]).toBe('playerStall.cause.forbidden');
});

it('asks for the quality first when the viewer wants that', async () => {
  const { tuner, navigator, launch, rememberLiveVersion } = createTuner({ asks: true });
  // Not awaited, because the promise settles only after the picker has closed.
  const tuned = tuner.tune(one!);
  await vi.waitFor(() => expect(navigator.canPop).toBe(true));
  navigator.pop();
  expect(await tuned).toBe('cancelled');
  const again = tuner.tune(one!);
  await vi.waitFor(() => expect(navigator.canPop).toBe(true));
  // The picked stream 12 replaces the proposed stream 1, and its quality is remembered for the
  // channel.
  navigator.pop({ streamId: 12, quality: 'HD' });
  expect(await again).toBe('opened');
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/12', liveStreamId: 12 });
  expect(rememberLiveVersion).toHaveBeenCalledWith(one, 'HD');
});

it('plays a replay once, not in place of the next channel', async () => {
  const { tuner, launch } = createTuner();
  const replay = { title: 'News', start: '2026-05-01:20-00', durationMin: 30 };
  await tuner.playLiveChannel(one!, { replay });
  // The replay names no stream of its own, so the channel's id 1 is used.
  expect(launch()).toMatchObject({ streamUrl: '1 30 2026-05-01:20-00', replay });
  await tuner.playLiveChannel(two!);
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/2', replay: undefined });
});

it('never sends what is on air in place of a replay', async () => {
  const { tuner, services, navigator, launch, show } = createTuner({ asks: true });
  const replay = { title: 'News', start: '2026-05-01:20-00', durationMin: 30 };
  const dismissed = tuner.playLiveChannel(one!, { replay });
  await vi.waitFor(() => expect(navigator.canPop).toBe(true));
  navigator.pop();
  expect(await dismissed).toBe('cancelled');
  // A replay is looked up once, without the loop that tries a channel's other streams, so null
  // ends the opening.
  services.streamAddresses.fetchTimeshiftUrl = async () => null;
  expect(await tuner.playLiveChannel(one!, { replay, streamId: 1 })).toBe('unavailable');
  // The one toast is for the missing replay; dismissing the picker shows none.
  expect(show).toHaveBeenCalledOnce();
  expect(navigator.canPop).toBe(false);
  await tuner.playLiveChannel(one!, { streamId: 1 });
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/1', replay: undefined });
});

it.each<[string, (bridge: NativePlayerBridge, navigator: AppNavigator) => void]>([
  ['opened another page', (_, navigator) => void navigator.push('a film', fadeInRoute)],
  ['switched the tab, the playlist or the profile', (bridge) => bridge.cancelOpening()],
])('opens nothing when the viewer has %s in the meantime', async (_case, leave) => {
  const { tuner, nativePlayer, navigator, resolve, launch, show } = createTuner();
  let answer = (_address: string | null) => {};
  // Holds the address back, so that the viewer can leave while the request is still pending.
  resolve.mockImplementationOnce(() => new Promise((found) => (answer = found)));
  const late = tuner.playLiveChannel(one!);
  await vi.waitFor(() => expect(resolve).toHaveBeenCalledOnce());
  leave(nativePlayer, navigator);
  // Counted after leaving, since the first case pushes a page itself.
  const pages = navigator.routes.length;
  answer('http://tv.example/1');
  expect(await late).toBe('cancelled');
  expect(navigator.routes).toHaveLength(pages);
  expect(show).not.toHaveBeenCalled();
  // An opening that is no longer wanted does not make the tuner busy.
  expect(await tuner.tune(two!)).toBe('opened');
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/2' });
});
