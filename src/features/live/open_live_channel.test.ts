import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { WantedStream } from '#core/titles.ts';
import type { LiveTvStore } from '#features/catalogue';
import { FailedStreams, LiveTuner, NativePlayerBridge } from '#features/player';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { openLiveChannel } from './open_live_channel.ts';

const lock = vi.fn();
beforeEach(() => void vi.stubGlobal('screen', { orientation: { lock, unlock() {} } }));
afterEach(() => {
  vi.unstubAllGlobals();
  lock.mockClear();
});

/** On a phone that knows one channel, of two qualities. */
function openPhone(address: string | null, { isLoaded = true } = {}) {
  const arena = { streamId: 1, name: 'Arena', categoryIds: ['7'], versions: [{}, {}], otherStreamIds: [] };
  const navigator = new AppNavigator();
  const show = vi.fn();
  const services = {
    navigator,
    toasts: { show },
    texts: { t: (key: string) => key },
    device: { deviceType: 'MOBILE', performanceTier: 'mid' },
    liveTv: {
      channels: isLoaded ? [arena] : [],
      loadChannels: async () => {},
      channelByStreamId: (id: number) => (id === 1 ? arena : null),
      channelsInCategories: ({ categoryIds }: typeof arena) => (categoryIds.length ? [arena] : []),
      visibleChannels: () => [arena],
    } as unknown as LiveTvStore,
    liveQuality: { pickLiveVersion: async () => 2, asksFor: () => true },
    providerHealth: { blocked: false },
    playlists: { activePlaylist: null },
    failedStreams: new FailedStreams(() => 'home'),
    streamLocator: { find: async ({ item }: WantedStream) => address && `${address}/${item.id}` },
  };
  const nativePlayer = new NativePlayerBridge(services as never);
  const liveTuner = new LiveTuner({ ...services, nativePlayer } as never);
  const open = (streamId: number, chooseVersion = false, name = 'News') =>
    openLiveChannel(services as never, { ...services, liveTuner }, { name, streamId, chooseVersion });
  const launch = () => (navigator.current.page as { props: object } | null)?.props;
  return { services, open, launch, show, navigator, nativePlayer };
}

it('turns the phone on its side for a player only', async () => {
  const failing = openPhone(null);
  await failing.open(1);
  expect(failing.show).toHaveBeenCalledOnce();
  expect(failing.navigator.canPop).toBe(false);
  expect(lock).not.toHaveBeenCalled();
  await openPhone('http://tv.example').open(1);
  expect(lock).toHaveBeenCalledOnce();
});

it('plays that very stream, the right quality, or what it knows by name alone', async () => {
  const { open, launch } = openPhone('http://tv.example');
  // A second tap on the same card does nothing.
  await Promise.all([open(1), open(1, true)]);
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/1', title: 'Arena' });
  await open(1, true);
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/2', title: 'Arena' });
  await open(99);
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/99', title: 'News', posterUrl: null });
});

it('plays the channel of that name when its provider has exchanged the numbers', async () => {
  const { services, open, launch } = openPhone('http://tv.example');
  const bravo = { ...services.liveTv.channels[0]!, streamId: 3, name: 'HU: Bravo HD', versions: [] };
  const delta = { ...bravo, streamId: 4, name: 'DE: Bravo' };
  Object.assign(services.liveTv, { channels: [...services.liveTv.channels, bravo, delta] });
  await open(1, false, 'HU: Bravo');
  expect(launch()).toMatchObject({ title: 'Bravo HD' });
  await open(1, false, 'DE: Bravo');
  expect(launch()).toMatchObject({ title: 'Bravo' });
  // An agenda names it without its country, and the best known RTL is another one.
  const rtl = (streamId: number, name: string) => ({ ...bravo, streamId, name });
  Object.assign(services.liveTv, {
    channels: [rtl(5, 'DE: RTL'), rtl(6, 'HU: RTL')],
    channelByStreamId: (id: number) => services.liveTv.channels.find(({ streamId }) => streamId === id),
  });
  await open(6, false, 'RTL');
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/6' });
});

it('plays after two seconds without the list, but not once the playlist has changed', async () => {
  vi.useFakeTimers();
  for (const isChanged of [false, true]) {
    const { services, open, launch, nativePlayer } = openPhone('http://tv.example', { isLoaded: false });
    vi.spyOn(services.liveTv, 'channelByStreamId').mockReturnValue(null);
    vi.spyOn(services.liveTv, 'loadChannels').mockReturnValue(new Promise(() => {}));
    const opening = open(1);
    await vi.advanceTimersByTimeAsync(1900);
    expect(launch()).toBeUndefined();
    if (isChanged) nativePlayer.cancelOpening();
    await vi.advanceTimersByTimeAsync(200);
    await opening;
    const launched = { streamUrl: 'http://tv.example/1', title: 'News', isStandIn: true };
    expect(launch()).toEqual(isChanged ? undefined : expect.objectContaining(launched));
  }
});

it('ignores a second tap while the first still waits for the channels', async () => {
  const { services, open, launch } = openPhone('http://tv.example', { isLoaded: false });
  let finishLoading = () => {};
  vi.spyOn(services.liveTv, 'loadChannels').mockReturnValueOnce(
    new Promise((resolve) => {
      finishLoading = resolve;
    }),
  );
  const first = open(1);
  await open(99);
  expect(launch()).toBeUndefined();
  finishLoading();
  await first;
  expect(launch()).toMatchObject({ streamUrl: 'http://tv.example/1' });
});
